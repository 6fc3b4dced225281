import { expect, test } from 'vitest'
import { unpackLzw } from './lzw'

/** The codes one after the other, each with its number of bits. */
function pack(codes: readonly (readonly [code: number, bits: number])[]): Uint8Array {
  const text = codes.map(([code, bits]) => code.toString(2).padStart(bits, '0')).join('')
  return Uint8Array.from(text.match(/.{1,8}/g)!, (bits) => Number.parseInt(bits.padEnd(8, '0'), 2))
}

const short = (...codes: number[]) => pack(codes.map((code) => [code, 9]))

test('codes stand for what came before', () => {
  const bytes = [7, 7, 7, 8, 8, 7, 7, 6, 6]
  expect([...unpackLzw(short(256, 7, 258, 8, 8, 258, 6, 6, 257), 9)]).toEqual(bytes)
})

test('after 254 codes they take ten bits', () => {
  const bytes = Array.from({ length: 300 }, (_, index) => index % 256)
  const codes = bytes.map((byte, index) => [byte, index < 254 ? 9 : 10] as const)
  expect([...unpackLzw(pack([[256, 9], ...codes]), 300)]).toEqual(bytes)
})

test('a damaged piece is refused', () => {
  expect(() => unpackLzw(short(256, 7, 300, 7), 9)).toThrow()
})
