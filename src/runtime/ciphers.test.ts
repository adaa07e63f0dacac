/*
 * Checks that both ciphers give back the text they were given, Chinese characters included, and
 * that DES yields no text for input it never produced.
 */
import { expect, test } from 'vitest'
import { decryptAes, decryptDes, encryptAes, encryptDes } from './ciphers'

test('a text comes back whole from either cipher', () => {
  const text = '[{"url":"http://学校.example:8080"}]'
  expect(decryptDes(encryptDes(text, 'porun'), 'porun')).toBe(text)
  expect(decryptAes(encryptAes(text, '5081730264950318', '5081730264950318'), '5081730264950318', '5081730264950318')).toBe(text)
})

test('what was enciphered otherwise does not pass for a text', () => {
  const read = (text: string) => {
    try {
      return decryptDes(text, 'porun')
    } catch {
      // Deciphering may throw or give an empty string; both count as no text.
      return ''
    }
  }
  expect(read('<html>502 Bad Gateway</html>')).toBe('')
})
