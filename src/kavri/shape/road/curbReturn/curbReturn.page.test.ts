/*
 * Checks a corner between two streets in a page: stored and read again, edited beside, dragged,
 * bridged over, upgraded from an old form, and marked at its apex. Before each test a fresh
 * drawing gets the sample streets, and one corner is made from their record; `corner` holds its
 * agent and `record` what it should read as. A test that loads the drawing again has to fetch the
 * agent anew, because the elements are replaced. The expected numbers follow from an apex at
 * 144,144 and setbacks of 60.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import type { CurbReturn } from '../../../streets/engine/net'
import { kvrMeta, surfaceType, Topic } from '../../../tenum'
import { publish } from '../../../topic'
import { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import '../../allShapes'
import { createPolyLine } from '../../basic/polyArc/create'
import type { Street } from '../street'
import { createStreetShapeWithAxis } from '../street/create'
import { type CurbReturnShape, createCurbReturnShape } from '.'
import { addStreetsWithCorner, sampleBorders } from './sample.testing'

let corner: CurbReturnShape
let record: CurbReturn
beforeEach(() => {
  // Settings outlive a drawing, so those of an earlier test could otherwise put apex markers into
  // this one.
  kavri.userSettings = {}
  openTestDrawing()
  record = addStreetsWithCorner()
  const shape = createCurbReturnShape(record, sampleBorders)
  kavri.diagramManager.shapeAddToLayerOrdered(shape, kavri.diagramManager.getLayer('base')!)
  corner = agentOf(shape)
})

test('a stored corner is read as the record that it was made of', () => {
  // A function, because `corner` is replaced after loading: the second call reads the loaded
  // element, not the one made from the record.
  const read = () => corner.getCurbReturn()
  expect(read()).toEqual(record)
  kavri.diagramManager.diagramLoad(storedText())
  corner = agentOf(document.querySelector('[kvr-agent="curbReturn"]')!)
  expect(read()).toEqual(record)
})

test('a street can be edited beside a corner whose stripes are no list', () => {
  const { diagramManager, transactor } = kavri
  // The metadata becomes a plain object where a list of records belongs; the lane count of 4 shows
  // that the edit still goes through.
  corner.setMetadata(kvrMeta.streetStripes, { keyStreet: 1 })
  const [street] = diagramManager.getLayer('base')!.querySelectorAll('[kvr-agent="street"]')
  diagramManager.shapesSelect([street!.id])
  transactor.changeAttributeSelectedShapes({ attributeName: 'LaneCount', value: 4 })
  expect(agentOf<Street>(diagramManager.findById(street!.id)!).getLaneCount()).toBe(4)
})

/** Drags a handle over the points, as the pointer does, and says what is there then. */
function drag(index: number, ...points: [number, number][]) {
  const before = corner.getPosition()
  // Offsets are measured from where the handle was at the start, since dragHandle applies them to
  // `before` and not to the previous step.
  const { ptUser } = corner.getDragHandleDefs()[index]
  for (const [x, y] of points) {
    // Fetched again for each point, because a step changes the curve whose ends the handles are
    // made from.
    const handle = corner.getDragHandleDefs()[index]
    const { cx, cy } = handle.dragTo(new GeomPoint(x, y)).subtract(ptUser!)
    corner.dragHandle(before, handle, cx, cy)
  }
  const spans = corner
    .getPosition()
    .spans.map((span) => span && `${span.stroke} ${span.strokeWidth} ${span.pathData}`)
  return {
    curve: corner.getCurve(),
    wanted: corner.getStripeRecords().map(({ setbackPref }) => setbackPref),
    spans,
  }
}

// The first row ends 97 from the apex, which rounds to 96, eight feet of 12 units. Unequal
// setbacks give a quadratic curve, equal ones an arc. In the last row 200,200 is about 79.2 from
// the apex; divided by the ratio 0.707 that makes 112, rounded to 108 for both.
test.each<[string, number, [number, number][], string, number[], (string | undefined)[]]>([
  [
    'grows by whole feet',
    0,
    [
      [210, 140],
      [241, 190],
    ],
    'M240,144 Q144,144 144,204',
    [96, 60],
    ['#FFFFFF 6 M204,144 L236,144', undefined],
  ],
  [
    'shrinks, but not to nothing',
    1,
    [
      [144, 300],
      [150, -90],
    ],
    'M204,144 Q144,144 144,156',
    [60, 12],
    [undefined, '#000000 4 M144,156 L144,204'],
  ],
  [
    'goes back to where it was',
    0,
    [
      [300, 144],
      [204, 144],
    ],
    'M204,144 A60 60 0 0 0 144,204',
    [60, 60],
    [undefined, undefined],
  ],
  [
    'both at once',
    2,
    [[200, 200]],
    'M252,144 A108 108 0 0 0 144,252',
    [108, 108],
    ['#FFFFFF 6 M204,144 L248,144', '#FFFFFF 6 M144,204 L144,248'],
  ],
])('a dragged setback %s', (_, index, points, curve, wanted, spans) => {
  expect(drag(index, ...points)).toEqual({ curve, wanted, spans })
})

test.each([false, true])(
  'where a street passes over the other there is no corner, until it is taken down again: hidden %s',
  (isHidden) => {
    // Both states are tried because a bridge hides the corner too, and taking it down has to bring
    // back what the user had.
    corner.setHidden(isHidden)
    const before = corner.node.outerHTML
    const passOver = (streetKey: number, isOverpass: boolean) => {
      corner.generateOverpassCommand(streetKey, isOverpass).execute()
      return [corner.getHidden(), ...corner.getStripeRecords().map((one) => one.isOverpass)]
    }
    expect(passOver(1, true)).toEqual([true, true, false])
    // The second street takes over as the bridge, and the flag of the first is cleared with it.
    expect(passOver(2, true)).toEqual([true, false, true])
    expect(passOver(2, false)).toEqual([isHidden, false, false])
    // Equal markup also proves that no note about the earlier hiding is left in the metadata.
    expect(corner.node.outerHTML).toBe(before)
  },
)

test('a corner of the first version is measured in inches, and knows its streets', () => {
  const metadata =
    '<metadata nlegacyId="9" sptApex="9144,-63.5"><streetstripes type="array">' +
    '<stripe nlegacyIdStreet="4" nlegacyIdStripe="5" sptSetback="127,0" napexOffset="635" nsetbackOffset="1270" nsetbackPref="635"/>' +
    '</streetstripes></metadata>'
  const text = new XMLSerializer().serializeToString(corner.node).replace(/<metadata.*<\/metadata>/, metadata)
  const { documentElement } = new DOMParser().parseFromString(text, 'image/svg+xml')
  const old = agentOf<CurbReturnShape>(document.importNode(documentElement, true))
  // One unit is 63.5 of the old ones: 9144 becomes 144, 127 becomes 2, 635 becomes 10 and 1270
  // becomes 20.
  expect([old.getKey(), String(old.getPointApex())]).toEqual([9, '144,-1'])
  expect({ ...old.getStripeRecords()[0] }).toEqual({
    __serializedType: 'stripe',
    keyStreet: 4,
    keyStripe: 5,
    ptSetback: '2,0',
    apexOffset: 10,
    setbackOffset: 20,
    setbackPref: 10,
  })
})

test('the apex is marked for those who ask for it, but not in the stored drawing', () => {
  kavri.userSettings = { showCurbReturnApex: true }
  // No marker exists yet, as the corner was made before the setting was turned on; loading is what
  // adds it.
  const stored = storedText()
  kavri.diagramManager.diagramLoad(stored)
  const marker = () => document.querySelector('[kvr-role="apex"]')?.getAttribute('d')
  expect(marker()).toBe('M139.2,144 L148.8,144 M144,148.8 L144,139.2')
  expect(storedText()).toBe(stored)
  expect(stored).not.toContain('apex"')
  kavri.diagramManager.shapeSelectById(document.querySelector('[kvr-agent="curbReturn"]')!.id)
  expect(marker()).toBeUndefined()
})

test('the marks come and go with the setting', () => {
  // The drawing is opened anew so that the sample corner isn't counted: two streets that cross at
  // 0,0 make four corners.
  openTestDrawing()
  for (const points of [
    [new GeomPoint(-900, 0), new GeomPoint(900, 0)],
    [new GeomPoint(0, -900), new GeomPoint(0, 900)],
  ])
    kavri.transactor.shapeAddOrdered(createStreetShapeWithAxis(createPolyLine(points)!, surfaceType.paved))
  const marks = [true, false].map((showCurbReturnApex) => {
    kavri.userSettings = { showCurbReturnApex }
    publish(Topic.userSettingsChange)
    return document.querySelectorAll('[kvr-role="apex"]').length
  })
  expect(marks).toEqual([4, 0])
})
