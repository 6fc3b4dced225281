/*
 * Packs codes by hand into bits, highest bit first, and checks what unpackLzw makes of them:
 * repeats, growing code sizes, a reset and a refusal.
 */
import { expect, test } from 'vitest'
import { unpackLzw } from './lzw'

/** The codes one after the other, each with its number of bits. */
function pack(codes: readonly (readonly [code: number, bits: number])[]): Uint8Array {
  const text = codes.map(([code, bits]) => code.toString(2).padStart(bits, '0')).join('')
  return Uint8Array.from(text.match(/.{1,8}/g)!, (bits) => Number.parseInt(bits.padEnd(8, '0'), 2))
}

const short = (...codes: number[]) => pack(codes.map((code) => [code, 9]))

test('codes stand for what came before', () => {
  // The first 258 comes right after the 7 that it repeats, so its second byte is the one it has
  // just written.
  const bytes = [7, 7, 7, 8, 8, 7, 7, 6, 6]
  expect([...unpackLzw(short(256, 7, 258, 8, 8, 258, 6, 6, 257), 9)]).toEqual(bytes)
})

test('after 254 codes they take ten bits', () => {
  const bytes = Array.from({ length: 300 }, (_, index) => index % 256)
  const codes = bytes.map((byte, index) => [byte, index < 254 ? 9 : 10] as const)
  expect([...unpackLzw(pack([[256, 9], ...codes]), 300)]).toEqual(bytes)
})

test('they take up to twelve bits, and nine again after a reset', () => {
  const bytes = Array.from({ length: 3800 }, (_, index) => index % 256)
  // A size grows once 258 plus the codes read reaches 512, 1024 or 2048, hence 254, 766 and 1790.
  const sizeOf = (index: number) => [254, 766, 1790].filter((first) => index >= first).length + 9
  const codes = bytes.map((byte, index) => [byte, sizeOf(index)] as const)
  // What the codes 1100 and 1101 gave.
  const word = [258 + 1100, 12] as const
  const packed = pack([[256, 9], ...codes, word, [256, 12], [7, 9], [8, 9], [258, 9]])
  expect([...unpackLzw(packed, 3806)]).toEqual([...bytes, 1100 % 256, 1101 % 256, 7, 8, 7, 8])
})

test('a damaged piece is refused', () => {
  // 300 would need codes 42 and 43, but only two have been read.
  expect(() => unpackLzw(short(256, 7, 300, 7), 9)).toThrow()
})
