/** A rich text as a tree, for pages that change it before it is shown. */
export type RichNode = string | { name: string; attrs: Record<string, string>; children: RichNode[] }

/**
 * Elements without content or an end tag; `toHtml` writes only a start tag for them. The names are
 * compared in lower case, as the HTML parser delivers them.
 */
const VOID = /^(br|hr|img|col|source|wbr)$/

function read(parent: Node): RichNode[] {
  return Array.from(parent.childNodes).flatMap((node): RichNode[] => {
    if (node.nodeType === Node.TEXT_NODE) return [node.nodeValue ?? '']
    // Comments are neither text nor elements and drop out of the tree.
    if (!(node instanceof Element)) return []
    const attrs = Object.fromEntries(Array.from(node.attributes, ({ name, value }) => [name, value]))
    return [{ name: node.localName, attrs, children: read(node) }]
  })
}

/** Nothing in the text runs or loads by this. */
export function parseRichText(html: string): RichNode[] {
  // Broken markup is no error here: the parser repairs it, so the tree may differ from the text
  // that came in.
  return read(new DOMParser().parseFromString(html, 'text/html').body)
}

/**
 * The ampersand has to go first. Otherwise "<" would become "&lt;" and then "&amp;lt;", and the
 * reader would see the entity instead of the sign.
 */
const escape = (text: string): string => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;')

export function toHtml(nodes: RichNode[]): string {
  return nodes
    .map((node) => {
      if (typeof node === 'string') return escape(node)
      const attrs = Object.entries(node.attrs).map(([name, value]) => ` ${name}="${escape(value)}"`)
      const start = `<${node.name}${attrs.join('')}>`
      return VOID.test(node.name) ? start : `${start}${toHtml(node.children)}</${node.name}>`
    })
    .join('')
}
