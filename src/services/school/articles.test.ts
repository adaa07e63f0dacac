/*
 * Checks that schoolText turns a bare # into =, keeps character codes whole and reads undefined as
 * empty.
 */
import { expect, it } from 'vitest'
import { schoolText } from './articles'

it.each([
  ['<p>第一遍 # 读懂</p>', '<p>第一遍 = 读懂</p>'],
  ['<p>don&#39;t &#x4e00; #</p>', '<p>don&#39;t &#x4e00; =</p>'],
  [undefined, ''],
])('%s reads %s', (written, text) => expect(schoolText(written)).toBe(text))
