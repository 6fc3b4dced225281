/*
 * Tests pictures in a live drawing: cropping by handles, what is stored or pasted in the middle of
 * it, sizes, real scale, layer order and the upgrade of old markup. Every test gets a new drawing
 * with one unselected picture, 200 by 100, whose wrapper id and agent are shared through id and
 * picture. Tests that drag a crop handle first select the wrapper and then activate the crop mode.
 * The limits of the crop rectangle are also tested directly on dragCropRect, without the drawing.
 */
import { beforeEach, expect, test } from 'vitest'
import { newlyStoredText, openTestDrawing, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { kvrMeta, shapeOrder } from '../../../tenum'
import { GeomRect } from '../../../utility/GeomRect'
import { serializeShapes } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import '../../allShapes'
import { Picture } from '.'
import { createImage } from './create'
import { dragCropRect } from './cropDrag'

const DATA = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA='

let picture: Picture
let id: string

beforeEach(() => {
  openTestDrawing()
  const wrapper = createImage(DATA, 200, 100)
  kavri.transactor.shapeAddOrdered(wrapper)
  id = wrapper.id
  // The wrapper is itself a group, and the first group inside it is the picture.
  picture = agentOf(wrapper.querySelector('g')!, Picture)
})

const box = () => String(picture.getBoundingBox())
/**
 * Yields undefined where the picture offers no such handle, which some tests rely on.
 */
const handle = (suffix: string) =>
  picture.getDragHandleDefs().find(({ idHandle }) => idHandle?.endsWith(`-h${suffix}`))!

/**
 * The current position serves as the start, so each call is a complete drag. The picture must be
 * selected, since setPosition would otherwise end the cropping.
 */
function crop(suffix: string, dx: number, dy: number): void {
  picture.dragHandle(picture.getPosition(), handle(suffix), dx, dy, {})
}

test('a picture lies below its origin, and is cropped by its viewport', () => {
  expect(box()).toBe('{left:0,top:0,right:200,bottom:-100}')
  kavri.diagramManager.shapeSelectById(id)
  picture.activateCropMode()
  expect(box()).toBe('{left:0,top:0,right:200,bottom:-100}')
  crop('lt', 60, -10)
  kavri.diagramManager.shapeUnselectById(id)
  // The left edge moves from 0 to 60 and the top from 0 to -10, leaving 140 by 90. The view box
  // counts y downwards, so its top is 10.
  expect(box()).toBe('{left:60,top:-10,right:200,bottom:-100}')
  expect(picture.node.querySelector('svg')!.getAttribute('viewBox')).toBe('60 10 140 90')
  expect(picture.node.querySelector('g')!.getAttribute('transform')).toBe('scale(1, -1) translate(60, 10)')
  expect(picture.node.querySelector('rect, defs, mask')).toBeNull()
  expect(picture.node.hasAttribute('mask')).toBe(false)
  // Width and height stay those of the whole picture, not of the visible part.
  expect([picture.getWidth(), picture.getHeight()]).toEqual([200, 100])
})

test('cropping that changes nothing leaves nothing behind', () => {
  const before = picture.node.outerHTML
  kavri.diagramManager.shapeSelectById(id)
  picture.activateCropMode()
  // Shows that the mode did change the element, so that the comparison below means something.
  expect(picture.node.firstElementChild!.tagName).toBe('metadata')
  kavri.diagramManager.shapeUnselectById(id)
  expect(picture.node.outerHTML).toBe(before)
})

test('cropping ends, too, where the picture lost its selection beneath its menu', () => {
  const before = picture.node.outerHTML
  kavri.diagramManager.shapesUnselectAll()
  picture.activateCropMode()
  // Nothing is selected at this point, yet the call must still reach the picture and end its
  // cropping.
  kavri.diagramManager.shapesUnselectAll()
  expect(picture.node.outerHTML).toBe(before)
})

test('a picture that is being cropped is stored cropped, and stays selected', () => {
  kavri.diagramManager.shapeSelectById(id)
  picture.activateCropMode()
  crop('mr', -50, 0)
  const stored = storedText()
  // The right edge went from 200 to 150.
  expect(stored).toContain('viewBox="0 0 150 100"')
  expect(stored).not.toContain('<mask')
  expect(kavri.diagramManager.isShapeSelected(id)).toBe(true)
})

test('what a store keeps of a picture for the next one is what it would write anew', () => {
  const compare = () => {
    const text = storedText()
    // The second call may reuse text kept by the first; newlyStoredText gives the reference for
    // both.
    expect([storedText(), newlyStoredText()]).toEqual([text, text])
    return text
  }
  // Two pieces after the split mean that the namespace is declared exactly once.
  expect(compare().split('xmlns:xlink').length).toBe(2)
  kavri.diagramManager.shapeSelectById(id)
  picture.activateCropMode()
  crop('mr', -50, 0)
  kavri.diagramManager.shapesUnselectAll()
  // After the crop, text kept from before would be outdated, so this also proves that it is
  // renewed.
  expect(compare()).toMatch(/clip-path="url\(#picture-[^>]*><svg width="150"/)
})

test('copied while it is being cropped, it is pasted cropped', () => {
  kavri.diagramManager.shapeSelectById(id)
  picture.activateCropMode()
  crop('mr', -50, 0)
  const value = serializeShapes(kavri.diagramManager.getSelectedShapes())
  kavri.transactor.pasteClipboardContent({ type: 'shapes', value }, 0)
  const [pasted] = kavri.diagramManager.getSelectedShapes()
  expect(pasted.id).not.toBe(id)
  expect(pasted.querySelector('rect, mask, [mask]')).toBeNull()
  // The copy has the cropped width, 200 - 50 = 150, and no leftovers of the crop mode.
  expect(agentOf(pasted).getBoundingBox()!.Width()).toBe(150)
})

test('a picture that is cropped or dragged has each of its handles once', () => {
  const handles = () => Array.from(document.querySelectorAll('#kvr-handles > *'), (each) => each.id)
  kavri.diagramManager.shapeSelectById(id)
  // Setting the position of a selected picture refreshes its handles, which must replace the old
  // ones and not add to them.
  picture.setPosition(picture.getPosition())
  expect(handles()).toHaveLength(9)
  picture.activateCropMode()
  // One fewer than before, as the rotation handle is left out during cropping.
  expect(handles()).toHaveLength(8)
  kavri.diagramManager.shapeUnselectById(id)
  expect(handles()).toEqual([])
})

test('crop handles follow a turned and mirrored picture', () => {
  kavri.diagramManager.shapeSelectById(id)
  picture.flip('horizontal')
  picture.activateCropMode()
  const turns = ['lt', 'lb', 'rb', 'rt', 'ml'].map((suffix) => handle(suffix).rotationDeg)
  // The flipped picture reports a rotation of 180. Side handles get -180; "lt" and "rb" a further
  // -90, "lb" and "rt" +90.
  expect(turns).toEqual([-270, -90, -270, -90, -180])
  expect(handle('rot')).toBeUndefined()
})

const whole = new GeomRect({ x: 0, y: -100, width: 200, height: 100 })
/**
 * The y given is the bottom edge: this rectangle reaches from 20 to 120 across and from -80 up to
 * -20.
 */
const start = new GeomRect({ x: 20, y: -80, width: 100, height: 60 })

// The first three rows stop at or within the picture: 20 - 30 = -10 becomes 0, and 120 + 500
// becomes 200. In the last two the width would be 10 and -200, below the minimum of 25, so both
// edges return to the previous 60 and 120.
test.each([
  ['ml', -30, 0, { left: 0, right: 120 }],
  ['mr', 500, 0, { left: 20, right: 200 }],
  ['mt', 0, 500, { top: 0, bottom: -80 }],
  ['rb', 10, -5, { left: 20, right: 130, top: -20, bottom: -85 }],
  ['ml', 90, 0, { left: 60, right: 120 }],
  ['mr', -300, 0, { left: 60, right: 120 }],
])('crop handle %s dragged by %s, %s', (handle, x, y, expected) => {
  // Differs from the start on its left edge, so a fallback to the wrong rectangle would show.
  const previous = new GeomRect({ x: 60, y: -80, width: 60, height: 60 })
  const minimum = { width: 25, height: 25 }
  const drag = { start, previous, picture: whole, handle, drag: { x, y }, minimum }
  expect(dragCropRect(drag)).toMatchObject(expected)
})

test('a typed width keeps the proportions when the picture does', () => {
  picture.setWidth(400)
  expect([picture.getWidth(), picture.getHeight()]).toEqual([400, 100])
  picture.setPreserveAspectRatio(true)
  picture.setHeight(50)
  // Halving the height from 100 to 50 also halves the width from 400 to 200, while the lower left
  // corner stays in place.
  expect([picture.getWidth(), picture.getHeight()]).toEqual([200, 50])
  expect(picture.getBoundingBox()).toMatchObject({ left: 0, bottom: -100 })
  expect(handle('ml')).toBeUndefined()
})

test.each([false, true])(
  'the size that is typed is that of the cropped frame; keeping proportions: %s',
  (keep) => {
    const { width, height } = picture.getDimensions()
    picture.setPreserveAspectRatio(keep)
    kavri.diagramManager.shapeSelectById(id)
    picture.activateCropMode()
    crop('lt', 40, -20)
    kavri.diagramManager.shapeUnselectById(id)
    picture.flip('horizontal')
    picture.rotate(90)
    // Each dimension is a pair of getter and setter. They were fetched before the crop but read
    // the present frame: 200 - 40 = 160 and 100 - 20 = 80.
    expect([width![0](), height![0]()]).toEqual([160, 80])
    width![1](320)
    height![1](160)
    // After the quarter turn the typed width of 320 is the height of the box. Both values keep the
    // ratio of 2 to 1, so the result is the same in either mode.
    expect(picture.getBoundingBox()!.Width()).toBeCloseTo(160)
    expect(picture.getBoundingBox()!.Height()).toBeCloseTo(320)
  },
)

test('the real size of a picture', () => {
  // Without scale data this call must simply do nothing.
  picture.applyOriginalScale()
  picture.setMetadata(kvrMeta.scaleInfo, { realWidth: 200.0005, realHeight: 100 })
  picture.applyOriginalScale()
  // A difference of 0.0005 counts as none, and the width stays exactly 200.
  expect(picture.getWidth()).toBe(200)
  picture.setMetadata(kvrMeta.scaleInfo, { realWidth: 600, realHeight: 300 })
  picture.applyOriginalScale()
  // The picture grows about its centre at 100, -50: half of 600 by 300 to each side gives -200 to
  // 400 and 100 to -200.
  expect(box()).toBe('{left:-200,top:100,right:400,bottom:-200}')
})

test('the first picture in a layer is its ground', () => {
  const second = createImage(DATA, 10, 10)
  kavri.transactor.shapeAddOrdered(second)
  const orders = [kavri.diagramManager.findById(id)!, second].map((shape) => agentOf(shape).getOrderGroup())
  // The later picture keeps the default order, so only one of them goes to the very bottom.
  expect(orders).toEqual([shapeOrder.bottomMost, shapeOrder.defaultOrder])
})

test('a picture of the first version gets a frame', () => {
  const old = createImage(DATA, 1, 1)
  old.innerHTML = `<metadata nversion="1"></metadata><g kvr-role="core" kvr-agent="image">
    <image x="12px" y="34px" width="50" height="40" transform="scale(1,-1)"></image></g>`
  // The old offsets end up in the frame: 12 + 50 = 62 on the right, and -(34 + 40) = -74 at the
  // bottom. The image itself keeps only its size.
  expect(String(agentOf(old).getBoundingBox())).toBe('{left:12,top:-34,right:62,bottom:-74}')
  expect(old.querySelector('image')!.outerHTML).toBe('<image width="50" height="40"></image>')
})
