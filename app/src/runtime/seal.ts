/**
 * What only a page and the program can read, whoever carries it: both make the same noise of the proof that only they
 * know, and lay it over the text.
 */

/** Bytes. A longer text meets them again. */
const LENGTH = 2 ** 24

export async function makeNoise(proof: string): Promise<Uint8Array> {
  const { subtle } = globalThis.crypto
  const digits = proof.replaceAll('-', '').match(/../g)!
  const bytes = Uint8Array.from(digits, (digit) => Number.parseInt(digit, 16))
  const key = await subtle.importKey('raw', bytes, 'AES-CTR', false, ['encrypt'])
  const from = { name: 'AES-CTR', counter: new Uint8Array(16), length: 64 }
  return new Uint8Array(await subtle.encrypt(from, key, new Uint8Array(LENGTH)))
}

/** Done once more, it takes the noise away. */
export function seal(content: Uint8Array, noise: Uint8Array): Uint8Array<ArrayBuffer> {
  const sealed = new Uint8Array(content)
  for (let at = 0; at < sealed.length; at++) sealed[at]! ^= noise[at % noise.length]!
  return sealed
}
