import { PNG } from 'pngjs'
import { expect, test } from 'vitest'
import { withDensity } from './pixelDensity'

const toAddress = (type: string, bytes: Buffer) => `data:image/${type};base64,${bytes.toString('base64')}`
const toBytes = (address: string) => Buffer.from(address.slice(address.indexOf(',') + 1), 'base64')

test('a PNG tells its density as other programs write it, and is still read', () => {
  const plain = PNG.sync.write(new PNG({ width: 3, height: 2 }))
  const noted = toBytes(withDensity(toAddress('png', plain), 300))
  expect(noted.includes(Buffer.from('000000097048597300002e2300002e230178a53f76', 'hex'))).toBe(true)
  const { width, height } = PNG.sync.read(noted)
  expect([width, height]).toEqual([3, 2])
})

test('a JPEG tells its density for each inch, and is otherwise the same', () => {
  const [start, rest] = ['ffd8ffe000104a46494600', '0000ffdb0043']
  const address = withDensity(toAddress('jpeg', Buffer.from(`${start}01010000010001${rest}`, 'hex')), 300)
  expect(toBytes(address).toString('hex')).toBe(`${start}010101012c012c${rest}`)
})

test('a picture that the browser could not make stays as it is', () => {
  expect(withDensity('data:,', 300)).toBe('data:,')
})
