import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { mapImage, showMap, sourceOf, useStandIn } from '../../dev/standIn/page.testing'
import { Matrix } from '../utility/Matrix'

let standIn: ReturnType<typeof useStandIn>
beforeEach(() => {
  standIn = useStandIn()
})

const ptPin = { x: 0, y: 0 }

/** Where in the diagram the red marks of the picture lie, and the inches of one of its pixels. */
async function findMarks(image: Element) {
  const picture = await createImageBitmap(await (await fetch(image.getAttribute('xlink:href')!)).blob())
  const { width, height } = picture
  const context = new OffscreenCanvas(width, height).getContext('2d')!
  context.drawImage(picture, 0, 0)
  const { data } = context.getImageData(0, 0, width, height)
  const blots: { x: number; y: number }[][] = []
  for (let i = 0; i < width * height; i++) {
    if (data[4 * i] < 200 || data[4 * i + 1] > 100) continue
    const pixel = { x: (i % width) + 0.5, y: Math.floor(i / width) + 0.5 }
    const blot = blots.find(([{ x, y }]) => Math.hypot(x - pixel.x, y - pixel.y) < 12)
    if (blot) blot.push(pixel)
    else blots.push([pixel])
  }
  const placing = Matrix.parse(image.getAttribute('transform'))
  const scale = Number(image.getAttribute('width')) / width
  const middle = (blot: (typeof blots)[0], axis: 'x' | 'y') =>
    (scale * blot.reduce((sum, pixel) => sum + pixel[axis], 0)) / blot.length
  return {
    pixel: placing.a,
    marks: blots.map((blot) => placing.apply({ x: middle(blot, 'x'), y: middle(blot, 'y') })),
  }
}

const SCHEMES = ['Azure', 'Bing', 'Google', 'NearMap', 'ESRI Base Layer', 'ESRI Custom', 'OSM', 'Tiled']
const EAST = [
  [0, 4382.7],
  [-30, 3795.5],
  [45, 3099.0],
  [59.6, 2217.8],
]

test.each(SCHEMES)('%s is true to scale, on the screen and stored', async (schemeId) => {
  await standIn.behave({ place: [] })
  const { editor, store, errors, nextMapUpdate } = await showMap(sourceOf(standIn, schemeId))
  for (const [latitude, east] of EAST) {
    editor.set('diagramLocation', { latitude, longitude: 10, ptPin })
    await nextMapUpdate()
    const stored = await store({
      zoomTo: { left: -500, top: 5000, width: 5500, height: 5500 },
      width: 700,
      height: 700,
    })
    expect([stored.includes('secret'), errors]).toEqual([false, []])
    const storedImage = new DOMParser().parseFromString(stored, 'image/svg+xml').querySelector('image')!
    for (const image of [mapImage()!, storedImage]) {
      const { pixel, marks } = await findMarks(image)
      for (const wanted of [ptPin, { x: east, y: 0 }, { x: 0, y: 4382.7 }])
        expect(Math.min(...marks.map((mark) => mark.distance(wanted))) / pixel).toBeLessThan(1)
    }
  }
})

test('a page whose policy forbids workers gets its map too', async () => {
  const Refused = vi.fn(function (this: Worker) {
    this.terminate = () => {}
    setTimeout(() => this.onerror!(new ErrorEvent('error')))
  })
  vi.stubGlobal('Worker', Refused)
  onTestFinished(() => void vi.unstubAllGlobals())
  await standIn.behave({ place: [] })
  await showMap(sourceOf(standIn, 'OSM'))
  const { pixel, marks } = await findMarks(mapImage()!)
  expect(Refused).toHaveBeenCalled()
  expect(Math.min(...marks.map((mark) => mark.distance(ptPin))) / pixel).toBeLessThan(1)
})
