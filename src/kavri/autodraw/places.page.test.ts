import { expect, test } from 'vitest'
import { startMapEditor, useStandIn } from '../../dev/standIn/page.testing'
import { crosswalksWithin, paintedFaults } from '../diagram/streets/painted.testing'
import { kavri } from '../kavri'
import type { GeographicShapes } from '../mapping/record'
import { agentOf } from '../shape/agents'
import type { Street } from '../shape/road/street'
import { GeomRect } from '../utility/GeomRect'
import { createGeomPolyArcFromPoints } from '../utility/UtilityGeom'
import { autodraw } from './autodraw'
import { strayLanes } from './strayLanes.testing'

/** Middle, and width and height in feet. */
const PLACES = [
  ['tempe-crossroads', 33.42212, -111.9396, 643, 400],
  ['seattle-slip-lane', 47.66135, -122.31751, 614, 450],
  ['northgate-dual-carriageway', 47.708109, -122.32525, 1467, 585],
  ['perth-roundabout', -31.980851, 115.90074, 397, 370],
  ['scottsdale-interchange', 33.6298, -111.890479, 671, 877],
  ['seattle-bridge', 47.65639, -122.32192, 602, 1077],
  ['berlin-blocks', 52.473346, 13.43971, 643, 938],
] as const

/** Crosswalks at which lines go on, in feet: between junctions, beside a side street, and where a road splits. */
const CROSSWALKS_WITHIN = ['-203,185', '27,416', '19,-522', '247,-13', '-122,249', '-304,-455']

const newCrosswalksWithin = () => crosswalksWithin().filter((place) => !CROSSWALKS_WITHIN.includes(place))

const FOOT = 12

const cases = PLACES.flatMap((place) =>
  ['OSM', 'VectorTile'].map((source, index) => ({ place, source, index })),
)

async function drawPlace(
  [name, latitude, longitude, width, height]: (typeof PLACES)[number],
  source: number,
) {
  await useStandIn().behave({ place: name })
  const started = startMapEditor([])
  const { editor } = started
  editor.set('diagramLocation', { latitude, longitude, ptPin: { x: 0, y: 0 } })
  const area = new GeomRect({ x: -6 * width, y: -6 * height }, { x: 6 * width, y: 6 * height })
  const fetchFrom = (source: number) =>
    new Promise<string>((resolve, reject) => {
      autodraw.setCurrentDataSource(source)
      autodraw.getCurrentDataSource()!.addShapes(area, resolve, reject)
    })
  const json = await fetchFrom(source)
  await new Promise<void>((resolve, reject) => editor.addShapesFromJSON(json, resolve, reject))
  return { ...started, area, fetchFrom }
}

test.for(cases)('$place.0 is drawn from $source', async ({ place, index }) => {
  const { editor, errors, store, load, area, fetchFrom } = await drawPlace(place, index)

  // Both sources are held to the ways of the place itself.
  const map = kavri.diagramManager.getMapLayer()
  const ways = (JSON.parse(await fetchFrom(0)) as GeographicShapes).streets!.flatMap(
    ({ name, hints, path }) =>
      createGeomPolyArcFromPoints(path.map(({ lat, lon }) => map.getDiagramPoint(+lat, +lon)!))
        .cropToBoundingBox(area)
        .map((axis) => ({ name, isOneWay: !!hints?.oneway, axis })),
  )
  const samples = ways.flatMap(({ axis }) =>
    Array.from({ length: axis.getLength() / 60 }, (_, i) => axis.getPointAtLength(60 * i + 30)),
  )
  const pavements = [
    ...kavri.diagramManager.viewport.querySelectorAll<SVGPathElement>('[kvr-agent="streetSurface"] path'),
  ]
  const isPaved = (x: number, y: number) => pavements.some((path) => path.isPointInFill(new DOMPoint(x, y)))
  // Where two carriageways begin, the narrow median between them may lie on the line of a way.
  const paved = samples.filter(({ x, y }) =>
    [0, FOOT, -FOOT].some((aside) => isPaved(x + aside, y) || isPaved(x, y + aside)),
  )
  expect(paved.length / samples.length).toBeGreaterThan(0.99)
  const labels = kavri.diagramManager
    .findShapesByAgentName('street')
    .map(({ textContent }) => textContent.replace(/\s/g, ' '))
  const names = ways.filter(({ name, axis }) => name && axis.getLength() > 600).map(({ name }) => name)
  expect(labels).toEqual(expect.arrayContaining(names))

  expect(strayLanes(ways)).toEqual([])
  expect(paintedFaults(FOOT).filter((fault) => fault.startsWith('an edge'))).toEqual([])
  expect(newCrosswalksWithin()).toEqual([])

  const stored = await store()
  editor.executeCommand('undo')
  expect(editor.isDiagramEmpty()).toBe(true)
  editor.executeCommand('redo')
  expect((await store()) === stored, 'the same after undo and redo').toBe(true)
  await load(stored)
  expect((await store()) === stored, 'the same after a load').toBe(true)
  editor.executeCommand('deleteAutoDrawShapes')
  expect(editor.isDiagramEmpty(), 'all is known to be drawn by the map').toBe(true)
  expect(errors).toEqual([])
})

test('lane lines go on ending at their crosswalks when the streets get fewer lanes, and more', async () => {
  const { errors } = await drawPlace(PLACES[2], 0)
  const { diagramManager, transactor } = kavri
  const streets = diagramManager.findShapesByAgentName('street').map((shape) => agentOf<Street>(shape))
  for (const step of [-1, 1, 1]) {
    for (const street of streets) {
      diagramManager.shapesUnselectAll()
      diagramManager.shapeSelectById(street.getId())
      const value = street.getLaneCount() + step
      transactor.changeAttributeSelectedShapes({ attributeName: 'LaneCount', value })
    }
    expect(newCrosswalksWithin()).toEqual([])
  }
  expect(errors).toEqual([])
})
