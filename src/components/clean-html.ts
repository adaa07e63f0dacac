import DOMPurify from 'dompurify'

const words = (list: string): string[] => list.split(' ')

/** What lays out a text. No links: a tap on one would leave the app, so only their words stay. */
const ALLOWED = {
  ALLOWED_TAGS: words(
    'abbr article aside audio b big blockquote br caption center code col colgroup dd del div dl dt em figcaption figure font footer ' +
      'h1 h2 h3 h4 h5 h6 header hr i img ins li main mark ol p pre q s section small source span strike strong sub sup table tbody ' +
      'td tfoot th thead tr u ul video',
  ),
  ALLOWED_ATTR: words(
    'align alt bgcolor border cellpadding cellspacing class color colspan controls dir face height poster rowspan size span src ' +
      'start style title type valign width',
  ),
  ALLOW_DATA_ATTR: false,
}

/** Editors write text sizes for a phone. On a wider screen they grow with all other texts, of which 2 units are 1px on a phone. */
const growing = (style: string): string =>
  style.replace(/\b(font-size|line-height):\s*([\d.]+)px/gi, (_, name, size) => `${name}: max(${size}px, ${Number(size) / 50}rem)`)

const purify = DOMPurify(window)
purify.addHook('afterSanitizeAttributes', (element) => {
  const style = element.getAttribute('style')
  if (style) element.setAttribute('style', growing(style))
  if (element.localName !== 'img') return
  element.setAttribute('loading', 'lazy')
  if (!element.hasAttribute('alt')) element.setAttribute('alt', '')
})

/** HTML that may come from anybody, with only what is harmless left in it. */
export const cleanHtml = (html: string): string => purify.sanitize(html, ALLOWED)
