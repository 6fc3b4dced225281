/*
 * Runs `download` in a page with the click suppressed, then reads the blob back to compare its
 * bytes with the expected content.
 */
import { expect, test, vi } from 'vitest'
import { download } from './UtilityDownload'

test.each([
  ['text', '<svg/>', '<svg/>'],
  ['a data address', `data:image/png;base64,${btoa('\x00\xffpng')}`, '\x00\xffpng'],
  ['a plain data address', 'data:text/plain;charset=utf-8,a%20b', 'a b'],
  ['bytes', new Uint8Array([65, 66]), 'AB'],
])('%s is saved under its name', async (_, data, expected) => {
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
  const blobs = vi.spyOn(URL, 'createObjectURL')
  download(data, 'diagram.svg', 'image/svg+xml')
  // The link is never added to the page, so it is reached as the `this` of the click.
  const link = saved.mock.contexts[0] as HTMLAnchorElement
  expect(link.download).toBe('diagram.svg')
  const blob = blobs.mock.calls[0][0] as Blob
  // The type passed in wins over the one inside a data address.
  expect(blob.type).toBe('image/svg+xml')
  const bytes = new Uint8Array(await blob.arrayBuffer())
  expect(String.fromCharCode(...bytes)).toBe(expected)
  // Clears the recorded calls too, so index 0 is the next row's own.
  vi.restoreAllMocks()
})
