import { zlibSync } from 'fflate'
import { expect, test } from 'vitest'
import { processImage } from '.'

const toDataUrl = (type: string, ...parts: BlobPart[]) =>
  new Promise<string>((resolve) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.readAsDataURL(new Blob(parts, { type }))
  })

const LONG = 4
const RATIONAL = 5
const DOUBLE = 12
const SIZES: Record<number, number> = { 2: 1, 3: 2, [LONG]: 4, [RATIONAL]: 8, [DOUBLE]: 8 }

type Entry = [tag: number, type: number, ...values: number[]]

/** Writes a directory at the offset; long values follow it. */
function writeDirectory(view: DataView, offset: number, entries: Entry[]): void {
  view.setUint16(offset, entries.length, true)
  let free = offset + 2 + 12 * entries.length + 4
  for (const [index, [tag, type, ...values]] of entries.entries()) {
    const at = offset + 2 + 12 * index
    view.setUint16(at, tag, true)
    view.setUint16(at + 2, type, true)
    view.setUint32(at + 4, values.length, true)
    const isShort = values.length * SIZES[type] <= 4
    if (!isShort) view.setUint32(at + 8, free, true)
    let to = isShort ? at + 8 : free
    for (const value of values) {
      if (type === DOUBLE) view.setFloat64(to, value, true)
      else if (type === 3) view.setUint16(to, value, true)
      else if (type === 2) view.setUint8(to, value)
      else view.setUint32(to, type === RATIONAL ? value * 100 : value, true)
      if (type === RATIONAL) view.setUint32(to + 4, 100, true)
      to += SIZES[type]
    }
    if (!isShort) free = to
  }
}

function writeTiff(
  entries: Entry[],
  further: Entry[] = [],
  pixels = new Uint8Array(),
): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(1000)
  bytes.set([0x49, 0x49, 42, 0, 8])
  writeDirectory(new DataView(bytes.buffer), 8, entries)
  if (further.length) writeDirectory(new DataView(bytes.buffer), 500, further)
  bytes.set(pixels, 900)
  return bytes
}

const PIXELS = new Uint8Array(12).fill(200)

test.each([
  ['plain', 1, PIXELS],
  ['packed', 8, zlibSync(PIXELS)],
])('a %s picture of the ground comes with its size and place', async (_, compression, stored) => {
  const entries: Entry[] = [
    [256, LONG, 4],
    [257, LONG, 3],
    [258, 3, 8],
    [259, 3, compression],
    [262, 3, 1],
    [273, LONG, 900],
    [278, LONG, 3],
    [279, LONG, stored.length],
    [33550, DOUBLE, 10, 10, 0],
    [33922, DOUBLE, 0, 0, 0, 500000, 0, 0],
    [34735, 3, 1, 1, 0, 1, 3072, 0, 1, 32633],
  ]
  const picture = await processImage(await toDataUrl('image/tiff', writeTiff(entries, [], stored)))
  expect(picture).toMatchObject({ width: 4, height: 3, scaleInfo: { xScale: 10, yScale: 10 } })
  expect(picture.locationInfo!.longitude).toBeCloseTo(15.00018, 5)
  const image = new Image()
  image.src = picture.dataUrl
  await image.decode()
  const context = document.createElement('canvas').getContext('2d')!
  context.drawImage(image, 0, 0)
  expect(Array.from(context.getImageData(3, 2, 1, 1).data)).toEqual([200, 200, 200, 255])
})

test('a photograph tells where it was taken, and is fine without', async () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 5, height: 2 })
  canvas.getContext('2d')!.fillRect(0, 0, 5, 2)
  const photograph = await new Promise<Blob>((resolve) =>
    canvas.toBlob((blob) => resolve(blob!), 'image/jpeg'),
  )
  const plain = await processImage(await toDataUrl('image/jpeg', photograph))
  expect(plain).toMatchObject({ width: 5, height: 2 })
  expect(plain.locationInfo).toBeUndefined()
  const position: Entry[] = [
    [1, 2, 78, 0],
    [2, RATIONAL, 10, 30, 0],
    [3, 2, 87, 0],
    [4, RATIONAL, 20, 0, 36],
  ]
  const exif = writeTiff([[34853, LONG, 500]], position)
  const length = 8 + exif.length
  const segment = new Uint8Array([0xff, 0xe1, length >> 8, length & 255, 0x45, 0x78, 0x69, 0x66, 0, 0])
  const located = await toDataUrl('image/jpeg', photograph.slice(0, 2), segment, exif, photograph.slice(2))
  expect((await processImage(located)).locationInfo).toEqual({ latitude: 10.5, longitude: -20.01 })
})

test.each([
  'https://example.org/a.png',
  'data:text/plain,a',
  'data:image/tiff;base64,AAAA',
  'data:image/png;base64,AAAA',
])('no picture: %s', async (address) => {
  await expect(processImage(address)).rejects.toThrow()
})
