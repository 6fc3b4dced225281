/*
 * Checks that a picture with a known place on earth and the map behind the drawing can be brought
 * into line, whatever was done to the picture before. Each test starts from a fresh drawing with
 * one selected picture, runs edits by name, aligns either the picture or the map, and measures the
 * worst corner with distanceFromEarth. Undo and redo are part of the checks. Since undo replaces
 * elements, the shared picture variable is renewed through findPicture.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openTestDrawing, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { kvrMeta, Topic } from '../../../tenum'
import { publish, subscribe } from '../../../topic'
import { fromUtm, readGroundPicture } from '../../../utility/UtilityImage/geography'
import { agentOf } from '../../agents'
import { createRectangle } from '../closed/create'
import '../../allShapes'
import { Picture } from '.'
import { createImage } from './create'

// A picture in zone 33 near its edge, where the grid is turned by 2.5 degrees against north: 400 by 200 pixels of half a metre.
const [EAST, NORTH, METERS] = [308257, 6099013, 0.5]
const [WIDTH, HEIGHT] = [400, 200]
const DATA = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA='
/**
 * Built from the same scale and corner that distanceFromEarth calculates with, so both sides
 * follow a change of the constants.
 */
const TAGS = {
  t33550: [METERS, METERS, 0],
  t33922: [0, 0, 0, EAST, NORTH, 0],
  t34735: [1, 1, 0, 2, 1024, 0, 1, 1, 3072, 0, 1, 32633],
}

let picture: Picture

beforeEach(() => {
  openTestDrawing()
  kavri.transactor.setLocation({ latitude: 55, longitude: 12 })
  const wrapper = createImage(DATA, WIDTH, HEIGHT)
  kavri.transactor.shapeAddOrdered(wrapper)
  kavri.diagramManager.shapeSelectById(wrapper.id)
  findPicture()
  const { scaleInfo, locationInfo } = readGroundPicture(TAGS, WIDTH, HEIGHT)
  picture.setMetadata(kvrMeta.scaleInfo, scaleInfo)
  picture.setMetadata(kvrMeta.locationInfo, locationInfo)
})

/** Undo replaces the element. */
const findPicture = () => {
  // Taking the first image is enough because the drawing holds a single picture.
  picture = agentOf(kavri.diagramManager.findImageShapes()[0], Picture)
  return picture
}

/** Metres from where the ground of its pixels is on earth to where the drawing has it, at the most. */
function distanceFromEarth(): number {
  const matrix = findPicture().getTransformMatrix()
  const corners = [0, WIDTH].flatMap((column) => [0, HEIGHT].map((row) => [column, row]))
  return Math.max(
    ...corners.map(([column, row]) => {
      // Rows count downwards while y points up, hence the minus sign.
      const is = kavri.diagramManager.getMapPosition(matrix.apply({ x: column, y: -row }))!
      // The corner at column 400 and row 200 belongs 200 metres east and 100 metres south of the
      // first one: 308457, 6098913.
      const should = fromUtm(33, EAST + column * METERS, NORTH - row * METERS)
      const degree = 111_195
      // Degrees of longitude get shorter away from the equator, by the cosine of the latitude: at
      // 55 degrees to about 0.57 of their length.
      const across = Math.cos((should.latitude * Math.PI) / 180)
      return Math.hypot(
        (is.latitude - should.latitude) * degree,
        (is.longitude - should.longitude) * degree * across,
      )
    }),
  )
}

/**
 * The default is evaluated at each call, so it finds the present element even after an undo.
 */
const select = (shape = findPicture().node.parentElement!) => {
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(shape.id)
}

/** What users do with a picture, none of it about its place on earth. */
const edits = {
  crop() {
    findPicture().activateCropMode()
    const corner = picture.getDragHandleDefs().find(({ idHandle }) => idHandle?.endsWith('-hlt'))!
    const { a, b, c, d } = picture.getTransformMatrix()
    // Turns a drag of 150 to the right and 60 down in the picture's coordinates into one of the
    // drawing. The crop is thus the same on a picture that an earlier edit turned or mirrored.
    picture.dragHandle(picture.getPosition(), corner, 150 * a - 60 * c, 150 * b - 60 * d, {})
    select()
  },
  turn: () => kavri.transactor.selectedShapesRotate(70),
  group() {
    const frame = createRectangle({ x: -900, y: 300 }, 500, 40)
    kavri.transactor.shapeAddOrdered(frame)
    kavri.diagramManager.shapesSelect([findPicture().node.parentElement!.id, frame.id])
    kavri.transactor.selectedShapesGroup()
    kavri.transactor.selectedShapesRotate(-15)
    // Ungrouping leaves the picture turned, and selecting it alone keeps the frame out of the next
    // edit.
    kavri.transactor.selectedShapeUngroup()
    select()
  },
  name: () =>
    kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'TextContent', value: 'North\nside' }),
  flip: () => kavri.transactor.selectedShapesFlipHorizontal(),
  stretch: () => kavri.transactor.changeDimensionSelectedShapes({ dimensionName: 'width', value: 3000 }),
}
type Edit = keyof typeof edits
/**
 * Ordered pairs, each name also with itself: six names give 36 tests, four give 16.
 */
const pairsOf = (names: Edit[]) => names.flatMap((first) => names.map((second) => [first, second]))

test.each(pairsOf(['crop', 'turn', 'group', 'name', 'flip', 'stretch']))(
  'the ground lies where it is on earth after "Align To Map": %s, %s',
  (...names) => {
    for (const name of names) edits[name]()
    const before = storedText()
    kavri.transactor.selectedShapeAlignToMap()
    expect(distanceFromEarth()).toBeLessThan(0.5)
    publish(Topic.cmdUndo)
    // Undo must restore the text exactly, not just bring the picture close.
    expect(storedText()).toBe(before)
    publish(Topic.cmdRedo)
    expect(distanceFromEarth()).toBeLessThan(0.5)
  },
)

test.each(pairsOf(['crop', 'turn', 'group', 'name']))(
  'the map lies as the picture does after "Align Map Here", which moves no drawing: %s, %s',
  (...names) => {
    const warn = vi.fn()
    subscribe(Topic.showWarningMessage, warn)
    kavri.transactor.selectedShapesResetScale()
    for (const name of names) edits[name]()
    const matrix = String(findPicture().getTransformMatrix())
    const before = storedText()
    kavri.transactor.alignMapToSelectedShape()
    expect(distanceFromEarth()).toBeLessThan(0.5)
    // The picture was looked up again by distanceFromEarth just before, so this compares the
    // current element. No warning may appear either.
    expect([String(picture.getTransformMatrix()), warn.mock.calls]).toEqual([matrix, []])
    kavri.transactor.selectedShapeAlignToMap()
    expect(distanceFromEarth()).toBeLessThan(0.5)
    // Two undos, one for each alignment. The single redo then repeats only that of the map, which
    // must be enough by itself.
    publish(Topic.cmdUndo)
    publish(Topic.cmdUndo)
    expect(storedText()).toBe(before)
    publish(Topic.cmdRedo)
    expect(distanceFromEarth()).toBeLessThan(0.5)
  },
)

test.each<Edit>(['flip', 'stretch'])(
  'a map that can fit only the middle of the picture says so: %s',
  (name) => {
    const warn = vi.fn()
    subscribe(Topic.showWarningMessage, warn)
    kavri.transactor.selectedShapesResetScale()
    edits[name]()
    kavri.transactor.alignMapToSelectedShape()
    // Exactly one warning is expected; the distance may vary, but the advice and the topic may
    // not.
    expect(warn.mock.calls).toEqual([
      [expect.stringMatching(/off by \d+ ft\. Choose "Reset Scale"/), '', Topic.mapLocationChanged],
    ])
  },
)
