/*
 * Checks the two ways in which rich text is treated: `cleanHtml` by pairs of input and exact
 * output, and the tree of `parseRichText` by a round trip through `toHtml`.
 */
import { expect, test } from 'vitest'
import { cleanHtml } from './clean-html'
import { parseRichText, toHtml } from './rich-nodes'

// Scripts, styles and drawings go with all they contain, while links, frames and forms go but
// leave their text. An `id` is dropped, `class` and `style` stay. Pictures gain lazy loading and
// an empty `alt`, and a font size in px becomes a minimum that may grow with the root size.
test.each([
  ['<p>甲</p><script>alert(1)</script><style>body{display:none}</style>', '<p>甲</p>'],
  ['<a href="https://example.com" onclick="alert(1)">官网</a>', '官网'],
  ['<img src="javascript:alert(1)" onerror="alert(1)">', '<img loading="lazy" alt="">'],
  ['<iframe src="https://example.com"></iframe><form><input name="pass">账号</form>', '账号'],
  ['<svg><a xlink:href="javascript:alert(1)"><text>x</text></a></svg><b id="app">乙</b>', '<b>乙</b>'],
  ['<p style="color: red" class="div-class">1 &lt; 2 &amp; 3</p>', '<p style="color: red" class="div-class">1 &lt; 2 &amp; 3</p>'],
  ['<b style="font-size: 15px; width: 9px">丁</b>', '<b style="font-size: max(15px, 0.3rem); width: 9px">丁</b>'],
  ['<img src="/static/a.svg" width="40">', '<img src="/static/a.svg" width="40" loading="lazy" alt="">'],
  ['<table><tbody><tr><td colspan="2">丙</td></tr></tbody></table>', '<table><tbody><tr><td colspan="2">丙</td></tr></tbody></table>'],
])('%s is shown as %s', (html, clean) => {
  expect(cleanHtml(html)).toBe(clean)
})

test('a text turned into a tree and back is the same text', () => {
  const html = '<p title="&quot;A&quot; &amp; B">1 &lt; 2<br>甲<img src="/a.png"></p>乙'
  const nodes = parseRichText(html)
  // In the tree entities are already decoded, so a page that changes it works with plain
  // characters; only `toHtml` escapes them again.
  expect(nodes).toEqual([
    {
      name: 'p',
      attrs: { title: '"A" & B' },
      children: ['1 < 2', { name: 'br', attrs: {}, children: [] }, '甲', { name: 'img', attrs: { src: '/a.png' }, children: [] }],
    },
    '乙',
  ])
  expect(toHtml(nodes)).toBe(html)
})
