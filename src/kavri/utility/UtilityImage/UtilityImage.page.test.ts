import { zlibSync } from 'fflate'
import { expect, test, vi } from 'vitest'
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

/** Four by three gray pixels, each in a byte. */
const GRAY: Entry[] = [
  [256, LONG, 4],
  [257, LONG, 3],
  [258, 3, 8],
  [262, 3, 1],
  [273, LONG, 900],
  [278, LONG, 3],
  [279, LONG, 12],
]

const readTiffWith = async (entries: Entry[], pixels = PIXELS, next = 0) => {
  const changed = new Map([...GRAY, ...entries].map((entry) => [entry[0], entry]))
  const file = writeTiff([...changed.values()], [], pixels)
  new DataView(file.buffer).setUint32(10 + 12 * changed.size, next, true)
  return processImage(await toDataUrl('image/tiff', file))
}

async function readPixels(address: string): Promise<ImageData> {
  const image = new Image()
  image.src = address
  await image.decode()
  const context = document.createElement('canvas').getContext('2d')!
  context.drawImage(image, 0, 0)
  return context.getImageData(0, 0, image.width, image.height)
}

test.each([
  ['plain', 1, PIXELS],
  ['packed', 8, zlibSync(PIXELS)],
])('a %s picture of the ground comes with its size and place', async (_, compression, stored) => {
  const ground: Entry[] = [
    [33550, DOUBLE, 10, 10, 0],
    [33922, DOUBLE, 0, 0, 0, 500000, 0, 0],
    [34735, 3, 1, 1, 0, 1, 3072, 0, 1, 32633],
  ]
  const packing: Entry[] = [
    [259, 3, compression],
    [279, LONG, stored.length],
  ]
  const picture = await readTiffWith([...packing, ...ground], stored)
  expect(picture).toMatchObject({ width: 4, height: 3, scaleInfo: { xScale: 10, yScale: 10 } })
  expect(picture.locationInfo!.longitude).toBeCloseTo(15.00018, 5)
  const { data } = await readPixels(picture.dataUrl)
  expect(Array.from(data.slice(-4))).toEqual([200, 200, 200, 255])
})

test.each([
  [1, 4, 'top left'],
  [2, 4, 'top right'],
  [3, 4, 'bottom right'],
  [4, 4, 'bottom left'],
  [5, 3, 'top left'],
  [6, 3, 'top right'],
  [7, 3, 'bottom right'],
  [8, 3, 'bottom left'],
])('a scan stored in way %i is %i pixels wide and begins at the %s', async (orientation, width, corner) => {
  const { dataUrl } = await readTiffWith([[274, 3, orientation]], new Uint8Array([0, ...PIXELS.slice(1)]))
  const picture = await readPixels(dataUrl)
  const first = Array.from({ length: 12 }, (_, index) => picture.data[4 * index]).indexOf(0)
  const places = { 0: 'top left', [width - 1]: 'top right', 11: 'bottom right', [12 - width]: 'bottom left' }
  expect([picture.width, places[first]]).toEqual([width, corner])
})

test.each([
  [200, 100, 1, [4, 6]],
  [200, 100, 6, [6, 4]],
  [99, 98, 1, [4, 3]],
])(
  'a scan of %i columns and %i lines to the inch, stored in way %i, has %j pixels',
  async (columns, lines, orientation, size) => {
    const { width, height } = await readTiffWith([
      [274, 3, orientation],
      [282, RATIONAL, columns],
      [283, RATIONAL, lines],
    ])
    expect([width, height]).toEqual(size)
  },
)

test('the last strip may hold more rows than the picture', async () => {
  const strip = zlibSync(new Uint8Array(8).fill(200))
  const { dataUrl } = await readTiffWith(
    [
      [259, 3, 8],
      [273, LONG, 900, 900],
      [278, LONG, 2],
      [279, LONG, strip.length, strip.length],
    ],
    strip,
  )
  const { data, height } = await readPixels(dataUrl)
  expect([height, data[0], data.at(-4)]).toEqual([3, 200, 200])
})

test.each([
  ['multiplied by it', 1, [100, 50, 0, 128], [199, 100, 0, 128]],
  ['as it is', 2, [100, 50, 0, 128], [100, 50, 0, 128]],
])('a TIFF file with opacity keeps its color: stored %s', async (_, meaning, stored, shown) => {
  const entries: Entry[] = [
    [258, 3, 8, 8, 8, 8],
    [262, 3, 2],
    [277, 3, 4],
    [279, LONG, 48],
    [338, 3, meaning],
  ]
  const { dataUrl } = await readTiffWith(entries, new Uint8Array(Array(12).fill(stored).flat()))
  const { data } = await readPixels(dataUrl)
  // Canvases round by the opacity.
  expect([...data.slice(0, 4)]).toEqual(
    shown.map((value) => expect.toSatisfy((one) => Math.abs(one - value) <= 1)),
  )
})

test('a picture that takes too long to read is given up, and not called damaged', async () => {
  class EndlessWorker {
    onmessage?: (event: { data: string }) => void
    constructor() {
      queueMicrotask(() => this.onmessage?.({ data: 'ready' }))
    }
    postMessage() {
      queueMicrotask(() => vi.advanceTimersByTime(61_000))
    }
    terminate() {}
  }
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  vi.stubGlobal('Worker', EndlessWorker)
  const address = `data:image/tiff;base64,${btoa('II')}`
  const reading = expect(processImage(address)).rejects.toThrow('given up')
  await reading.finally(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  })
})

test('pages that form a circle', async () => {
  expect(await readTiffWith([], PIXELS, 8)).toMatchObject({ width: 4, height: 3 })
})

test.each<[string, Entry, string]>([
  ['colors in layers', [284, 3, 2], 'kind of TIFF'],
  ['fractions', [339, 3, 3], 'kind of TIFF'],
  ['an unknown packing', [259, 3, 34925], 'kind of TIFF'],
  ['pixels beyond the end', [273, LONG, 995], 'damaged'],
])('a TIFF file with %s is refused', async (_, entry, reason) => {
  await expect(readTiffWith([[262, 3, 2], [277, 3, 3], [279, LONG, 36], entry])).rejects.toThrow(reason)
})

/** A photograph of five by two pixels with what the camera has noted. */
async function photographWith(exif: Uint8Array<ArrayBuffer>): Promise<string> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 5, height: 2 })
  canvas.getContext('2d')!.fillRect(0, 0, 5, 2)
  const photograph = await new Promise<Blob>((resolve) =>
    canvas.toBlob((blob) => resolve(blob!), 'image/jpeg'),
  )
  const length = 8 + exif.length
  const segment = new Uint8Array([0xff, 0xe1, length >> 8, length & 255, 0x45, 0x78, 0x69, 0x66, 0, 0])
  return toDataUrl('image/jpeg', photograph.slice(0, 2), segment, exif, photograph.slice(2))
}

const POSITION: Entry[] = [
  [1, 2, 78, 0],
  [2, RATIONAL, 10, 30, 0],
  [3, 2, 87, 0],
  [4, RATIONAL, 20, 0, 36],
]

test('a photograph tells where it was taken, and is fine without', async () => {
  const plain = await processImage(await photographWith(new Uint8Array()))
  expect(plain).toMatchObject({ width: 5, height: 2 })
  expect(plain.locationInfo).toBeUndefined()
  const located = await photographWith(writeTiff([[34853, LONG, 500]], POSITION))
  expect((await processImage(located)).locationInfo).toEqual({ latitude: 10.5, longitude: -20.01 })
})

test('camera notes that were cut short, and claim billions of values, cost neither time nor place', async () => {
  const exif = writeTiff(
    [
      [270, 3, 0],
      [34665, LONG, 8],
      [34853, LONG, 500],
    ],
    POSITION,
  )
  new DataView(exif.buffer).setUint32(14, 0xfffffff0, true)
  const picture = await processImage(await photographWith(exif))
  expect(picture).toMatchObject({ width: 5, height: 2, locationInfo: { latitude: 10.5 } })
})

test.each([
  'https://example.org/a.png',
  'data:text/plain,a',
  'data:image/tiff;base64,AAAA',
  'data:image/png;base64,AAAA',
])('no picture: %s', async (address) => {
  await expect(processImage(address)).rejects.toThrow()
})
