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

const purify = DOMPurify(window)
purify.addHook('afterSanitizeAttributes', (element) => {
  if (element.localName !== 'img') return
  element.setAttribute('loading', 'lazy')
  if (!element.hasAttribute('alt')) element.setAttribute('alt', '')
})

/** HTML that may come from anybody, with only what is harmless left in it. */
export const cleanHtml = (html: string): string => purify.sanitize(html, ALLOWED)
