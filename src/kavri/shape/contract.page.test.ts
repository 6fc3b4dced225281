/*
 * Runs the same checks on every sample shape: moving, turning, flipping, dragging handles, setting
 * properties, pasting, undoing and storing. The tests make a change through the transactor or the
 * shape's agent, then compare the stored text, the markup, the bounding box or points measured on
 * the drawn geometry. Two helpers carry most of them: `edit` demands exact undo and redo around a
 * change, and `transform` does so for changes made directly on the shape. Shapes are looked up by
 * id each time, because undo, redo and loading can replace their elements.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../diagram/drawing.testing'
import { kavri } from '../kavri'
import { flipType, role, Topic, TransactionType, transformType } from '../tenum'
import { publish } from '../topic'
import { GeomPoint } from '../utility/GeomPoint'
import { Matrix } from '../utility/Matrix'
import { createSvgElement, serializeShapes } from '../utility/UtilitySvg'
import type { AttributeName } from './attributes'
import type { Picture } from './basic/image'
import type { DragHandleDef } from './DragHandleDef'
import { drawWith } from './samples.testing'
import './allShapes'
import { agentClassName, agentOf, hasAgent, registeredShapes } from './agents'
import type { WithCore } from './mixins/_MixinCore'
import { addStreetWithMedian } from './road/medianEndcap/sample.testing'
import { samples } from './samples.testing'
import type { ShapeAgent } from './types'

/**
 * Each key is the attribute name for the transactor and, with 'set' before it, the agent's method,
 * by which the property test tells whether a shape has it.
 */
const PROPERTIES: Readonly<Record<string, unknown>> = {
  TextSize: 20,
  LineWidth: 4,
  TerminatorStyle: 'arrowSimple',
  TerminatorWidth: 60,
  TerminatorType: 'startOnly',
  StrokePattern: 'dots',
  ShowInterval: true,
  TextBold: true,
  PrimaryColor: '#FF0000',
}

const set = (attributeName: AttributeName, value: unknown) =>
  kavri.transactor.changeAttributeSelectedShapes({ attributeName, value: value as never })

/** Drawn with the tool, and then changed while it is selected. */
const drawnAnd = (tool: string, change: () => void) => () => {
  const { id } = drawWith(tool)
  change()
  // Looked up anew, since the change may have put another element in the place of the drawn one.
  return kavri.diagramManager.findById(id)!
}

function addCroppedPicture(): SVGElement {
  const shape = samples.picture()
  const picture = agentOf(shape).getComponentAgent<Picture>(role.core)!
  const [topLeft] = picture.getDragHandleDefs()
  picture.activateCropMode()
  // With y pointing up, 30 and -20 pull the top left corner inward, so the crop cuts into the
  // picture.
  picture.dragHandle(undefined, topLeft, 30, -20, {})
  picture.notifyUnselected()
  return shape
}

function addCornerOfCrossing(): SVGElement {
  addStreetWithMedian()
  return document.querySelector('[kvr-agent="curbReturn"]')!
}

function addPlainPath(): SVGElement {
  const path = createSvgElement('path')
  path.setAttribute('d', 'M0,0C0,50 30,60 90,10Z')
  kavri.transactor.shapeAddOrdered(path)
  return path
}

/** The samples, and forms in which shapes have other parts or handles. */
const shapes: Record<string, () => SVGElement> = {
  ...samples,
  corner: addCornerOfCrossing,
  'street with a median': addStreetWithMedian,
  'lane shift': drawnAnd('dimensionLine', () => kavri.transactor.selectedShapeSetProfile('offsetarc')),
  'line with ticks': drawnAnd('arc', () => set('ShowInterval', true)),
  'smooth loop': drawnAnd('closedPolyArc', () => kavri.transactor.selectedShapeSmoothPath()),
  'cropped picture': addCroppedPicture,
  'plain path': addPlainPath,
}

/** These stay parallel to the axes. */
const UNTURNED = ['lasso', 'bezierQuadratic', 'tool view']

/** Points all along the shape's geometry, as the page itself draws it, in inches. */
function drawnPoints(shape: SVGElement): GeomPoint[] {
  // Only a direct child counts as the geometry, so the core of a nested shape isn't taken for that
  // of the whole; a shape with neither role is measured itself.
  const geometry = shape.querySelector(`:scope > [kvr-role="core"], :scope > [kvr-role="axis"]`) ?? shape
  const toLayer = Matrix.from(kavri.diagramManager.viewport.getScreenCTM()!).inverse()
  return [geometry, ...geometry.querySelectorAll('*')].flatMap((part) => {
    if (!(part instanceof SVGGeometryElement || part instanceof SVGImageElement)) return []
    // From the part to the screen and back into the layer: this takes in every transform between
    // the two, while the zoom and scroll of the page cancel out.
    const matrix = toLayer.multiply(part.getScreenCTM()!)
    return pointsOf(part).map((point) => matrix.apply(point))
  })
}

function pointsOf(part: SVGGeometryElement | SVGImageElement): { x: number; y: number }[] {
  // An image has no outline to walk along, so the corner of its box stands for it.
  if (part instanceof SVGImageElement) return [part.getBBox()]
  const length = part.getTotalLength()
  // Samples lie in the middle of 16 equal stretches, at 5, 15 and so on to 155 for a length of
  // 160, which keeps them off the ends of the path.
  return Array.from({ length: 16 }, (_, i) => part.getPointAtLength((length * (i + 0.5)) / 16))
}

/** Every kind of shape keeps what the document, the modes and the commands rely on. */
beforeEach(() => openTestDrawing())

// A newly registered kind fails here until some entry of `shapes` draws it, so none can escape the
// checks below.
test('every registered kind is tried, as a shape or as a part of one', () => {
  const seen = new Set<string>()
  for (const make of Object.values(shapes)) {
    openTestDrawing()
    make()
    // Surfaces of streets lie beside them.
    publish(Topic.userSettingsChange)
    for (const element of kavri.diagramManager.viewport.querySelectorAll('*')) {
      if (hasAgent(element)) seen.add(agentClassName(element))
    }
  }
  expect(registeredShapes().filter((name) => !seen.has(`kavri.shape.${name}`))).toEqual([])
})

describe.each(Object.entries(shapes))('%s', (name, make) => {
  // What a kind of shape doesn't do makes no test.
  openTestDrawing()
  // Made while the tests are being collected, just to ask what this kind can do. The tests work on
  // another one, made before each of them.
  const kind = agentOf(make())
  // Of a network, only its selected point moves.
  const isMovable = name !== 'network' && kind.supportsFullShapeEditorOps()

  let id: string
  let empty: string
  beforeEach(() => {
    // Stored before the shape is made, as the state that undoing everything has to reach.
    empty = storedText()
    id = make().id
    select()
    kavri.transactor.selectedShapesUpdateText('Unit 1')
  })

  // Functions rather than constants: an element kept from before an undo may no longer be the one
  // in the drawing.
  const shape = () => kavri.diagramManager.findById(id)!
  const agent = () => agentOf(shape())
  const markup = () => shape().outerHTML
  const select = () => {
    kavri.diagramManager.shapesUnselectAll()
    kavri.diagramManager.shapeSelectById(id)
  }
  const look = () => {
    const { left, right, top, bottom } = agent().getBoundingBox()!
    return [left, right, top, bottom]
  }
  const expectLook = (expected: number[], message?: string) =>
    expect(look(), message).toEqual(expected.map((edge) => expect.closeTo(edge, 4)))

  /** The page measures coarsely. */
  function expectDrawnAt(expected: GeomPoint[]): void {
    const points = drawnPoints(shape())
    // Without this, a shape in which no geometry is found would pass by comparing nothing.
    expect(points).not.toEqual([])
    // Points are compared by index, so a change must also keep their order along the path. Each
    // may be off by less than half an inch.
    expect(points.map((point, i) => point.distance(expected[i]))).toEqual(
      expected.map(() => expect.closeTo(0, 0)),
    )
  }

  /** One undo step: its undo and redo give back exactly what would be stored. */
  function edit(change: () => void): void {
    const before = storedText()
    change()
    const after = storedText()
    kavri.transactor.transactionUndo()
    expect(storedText()).toBe(before)
    kavri.transactor.transactionRedo()
    expect(storedText()).toBe(after)
    // Undo and redo may replace the element, so the shape is selected again for commands that work
    // on the selection.
    select()
  }

  /** As the modes do it: a change of the shape itself, recorded afterwards. */
  function transform(change: (agent: ShapeAgent) => void): void {
    edit(() => {
      // Copy and state have to be taken before the change, since they are what the transactor is
      // given to record the old shape by.
      const copies = new Map([[id, agent().cloneShape()]])
      const states = new Map([[id, agent().getState()]])
      change(agent())
      kavri.transactor.shapesTransform(copies, states, TransactionType.shapeHandleDrag)
    })
  }

  test('undone, the drawing is empty', () => {
    const drawn = storedText()
    const { transactor } = kavri
    // Goes back through the making of the shape as well as the text given to it, then forward
    // through all of it.
    while (transactor.transactionHistory.getEnableUndo()) transactor.transactionUndo()
    expect(storedText()).toBe(empty)
    while (transactor.transactionHistory.getEnableRedo()) transactor.transactionRedo()
    expect(storedText()).toBe(drawn)
  })

  if (isMovable) {
    test('moves by what it is told, with all its parts', () => {
      const [left, right, top, bottom] = look()
      const moved = drawnPoints(shape()).map((point) => Matrix.translation(10, -20).apply(point))
      edit(() => kavri.transactor.selectedShapesOffset(10, -20))
      expectDrawnAt(moved)
      expectLook([left + 10, right + 10, top - 20, bottom - 20])
    })

    test('turns about a point, and back', () => {
      const before = look()
      const pivot = new GeomPoint(-50, 70)
      // For the kinds that stay parallel to the axes the expected turn is 0: they are told to
      // rotate all the same and must not move.
      const turn = Matrix.rotation(UNTURNED.includes(name) ? 0 : 70, pivot)
      const turned = drawnPoints(shape()).map((point) => turn.apply(point))
      transform((agent) => agent.rotate(70, pivot))
      expectDrawnAt(turned)
      transform((agent) => agent.rotate(-40, pivot))
      // 70 - 40 - 30 = 0, so the way back in two unequal steps also shows that turns add up.
      transform((agent) => agent.rotate(-30, pivot))
      expectLook(before)
    })
  }

  if (kind.canFlip())
    test.each(Object.values(flipType))(
      'flipped %s, it is its mirror image; twice, as before',
      (direction) => {
        const before = look()
        const mirror = direction === flipType.horizontal ? Matrix.scaling(-1, 1) : Matrix.scaling(1, -1)
        const mirrored = drawnPoints(shape()).map((point) => mirror.apply(point))
        edit(() => kavri.transactor.selectedShapesFlip(direction))
        // A rectangle is its own mirror image, whichever corner its outline starts at.
        if (!shape().querySelector(':scope > rect[kvr-role="core"]')) {
          // The mirror image is taken about the origin, but the flip happens elsewhere. The shift
          // is read off the first point, and the others must agree with it: if -30 was expected
          // and 70 is found, all have to be 100 further right.
          const { cx, cy } = drawnPoints(shape())[0].subtract(mirrored[0])
          expectDrawnAt(mirrored.map((point) => Matrix.translation(cx, cy).apply(point)))
        }
        edit(() => kavri.transactor.selectedShapesFlip(direction))
        expectLook(before)
      },
    )

  // The fill of a median comes back only when the streets are joined anew.
  if (name !== 'street with a median')
    test('each handle changes it, and its position record puts it back', () => {
      // On a turned shape, a handle that mixes up the shape's own axes with those of the drawing
      // shows.
      if (agent().supportsFullShapeEditorOps()) agent().rotate(20)
      const start = agent().getPosition()
      const before = markup()
      for (const handle of agent().getDragHandleDefs()) {
        // A drag by nothing, without snapping. The look after it is later compared with that of
        // the restored shape, so merely taking hold of a handle must not move anything.
        agent().dragHandle(start, handle, 0, 0, { suppressHandleSnap: true })
        const unmoved = look()
        // Distances count from `start`, not from the previous drag, which is why the same record
        // is passed every time.
        agent().dragHandle(start, handle, 25, 15, { bFinal: true })
        expect(markup(), handle.idHandle).not.toBe(before)
        agent().setPosition(start!)
        // Compared as text, so even a rounding difference in one coordinate fails.
        expect(markup(), handle.idHandle).toBe(before)
        expectLook(unmoved, handle.idHandle)
      }
    })

  test('a drag of each handle is undone and redone', () => {
    // The order in which a mode works: the transform is opened for the handle, the drag is done,
    // and then it is closed.
    const drag = (handle: DragHandleDef) => (agent: ShapeAgent) => {
      agent.startTransform(transformType.dragHandle, { idShape: id, idHandle: handle.idHandle })
      agent.dragHandle(agent.getPosition(), handle, 25, 15, { bFinal: true })
      agent.endTransform()
    }
    for (const handle of agent().getDragHandleDefs()) {
      transform(drag(handle))
      // `transform` ends with the change redone. It is undone here because the remaining handles
      // were read from the shape before any drag.
      kavri.transactor.transactionUndo()
    }
  })

  test('a handle that is dragged onto another leaves numbers in the shape', () => {
    const start = agent().getPosition()
    const handles = agent().getDragHandleDefs()
    for (const handle of handles) {
      for (const other of handles) {
        // The way from one handle to the other: from (0, 0) to (100, 40) it is a drag by 100 and
        // 40. Points that coincide give lengths of 0, and dividing by these is what leaves NaN or
        // Infinity.
        const { cx, cy } = other.ptUser!.subtract(handle.ptUser!)
        agent().dragHandle(start, handle, cx, cy, { suppressHandleSnap: true })
        const places = agent()
          .getDragHandleDefs()
          .map(({ ptUser }) => ptUser)
        // The places of the handles are searched too, as they are computed and may be broken while
        // the markup still looks right.
        expect(`${markup()} ${places}`, `${handle.idHandle} on ${other.idHandle}`).not.toMatch(/NaN|Infinity/)
      }
      agent().setPosition(start!)
    }
  })

  // The line width of a crosswalk is that of its stripes.
  if (!('setOutsideStripeWidth' in kind))
    test('texts, arrowheads and the like follow every property', () => {
      for (const [name, value] of Object.entries(PROPERTIES) as [AttributeName, unknown][]) {
        if (!(`set${name}` in agent())) continue
        edit(() => set(name, value))
        const changed = markup()
        // The setter must already have brought the other parts up to date, so refreshing them once
        // more may not alter the markup.
        agentOf<Partial<WithCore>>(shape()).refreshNonCoreElements?.()
        expect(markup(), name).toBe(changed)
      }
    })

  if (kind.canCutCopy())
    test('copied and pasted, it looks the same and is a shape of its own', () => {
      const points = drawnPoints(shape())
      const value = serializeShapes([shape()])
      const original = id
      edit(() => {
        kavri.transactor.pasteClipboardContent({ type: 'shapes', value }, 100)
        // Pasting selects the copy. Its id is taken over inside the edit, so that the selection at
        // the end of it and the measuring below concern the copy.
        id = kavri.diagramManager.getSelectedShapes()[0].id
      })
      expect(id).not.toBe(original)
      expectDrawnAt(points.map((point) => Matrix.translation(1800, -1800).apply(point)))
      // Back to the first shape, to see that pasting left it where it was.
      id = original
      expectDrawnAt(points)
    })

  test('stored and loaded, it is the same', () => {
    // An odd angle gives coordinates with many digits, which storing and loading must carry
    // without loss.
    kavri.transactor.selectedShapesRotate(33)
    kavri.diagramManager.shapeUnselectById(id)
    const stored = storedText()
    const before = look()
    const kind = agentClassName(shape())
    expect(kavri.diagramManager.diagramLoad(stored)).toBe(true)
    expect(storedText()).toBe(stored)
    const shapes = document.querySelectorAll('#kvr-diagram [id^="kvr-s-"]')
    // The shape is found again by its kind instead of its old id, and the first match is taken.
    id = Array.from(shapes).find((one) => agentClassName(one) === kind)!.id
    expectLook(before)
  })
})
