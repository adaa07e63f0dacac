/*
 * Enciphers texts with DES or AES into Base64 strings and back; each pair must share its key, and
 * for AES its `iv` too.
 */
import { AES, CBC, DES, ECB, Pkcs7, Utf8 } from 'crypto-es'

/** DES wants a key of eight bytes; a shorter one is filled up with zeros. */
const desKey = (key: string) => Utf8.parse(key.padEnd(8, '\0').slice(0, 8))

export function encryptDes(text: string, key: string): string {
  return DES.encrypt(text, desKey(key), { mode: ECB, padding: Pkcs7 }).toString()
}

/**
 * Input that was enciphered otherwise either throws, when the bytes aren't UTF-8, or comes back
 * empty, so callers have to handle both.
 */
export function decryptDes(text: string, key: string): string {
  return DES.decrypt(text, desKey(key), { mode: ECB, padding: Pkcs7 }).toString(Utf8)
}

export function encryptAes(text: string, key: string, iv: string): string {
  return AES.encrypt(text, Utf8.parse(key), { iv: Utf8.parse(iv), mode: CBC, padding: Pkcs7 }).toString()
}

export function decryptAes(text: string, key: string, iv: string): string {
  return AES.decrypt(text, Utf8.parse(key), { iv: Utf8.parse(iv), mode: CBC, padding: Pkcs7 }).toString(Utf8)
}
