/*
 * Checks the pavement surfaces in an open test drawing: their place among the streets, their life
 * through delete, undo and redo, their opacity over a map, and which paths survive an update. Most
 * tests add streets through the transactor and then look at what appeared in the base layer. The
 * test of path reuse calls setFillPaths directly on a surface that is in no layer.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import type { SurfaceFill } from '../../../streets/records'
import { kvrMeta, type SurfaceType, Topic, TransactionType } from '../../../tenum'
import { publish } from '../../../topic'
import '../../allShapes'
import { agentOf } from '../../agents'
import { createPolyLine } from '../../basic/polyArc/create'
import type { Street } from '../street'
import { createStreetShapeWithAxis } from '../street/create'
import type { StreetSurface } from '.'
import { createStreetSurface, createSurface } from './create'

beforeEach(() => openTestDrawing())

function addStreet(y: number, type: SurfaceType = 'paved'): Street {
  const street = createStreetShapeWithAxis(createPolyLine([0, 1200].map((x) => ({ x, y })))!, type)
  // Adding inside a transaction gives undo and redo a step to work on, and the surfaces are
  // expected to be there once it has run.
  kavri.transactor.run(TransactionType.shapeAdd, () => {
    kavri.diagramManager.shapeAddOrdered(street)
    return [new kavri.command.ShapeAdd({ idShape: street.id })]
  })
  return agentOf(street)
}

const layer = () => kavri.diagramManager.getLayer('base')!
const surfaces = () =>
  Array.from(layer().querySelectorAll<SVGElement>(':scope > [kvr-agent="streetSurface"]'))
/**
 * Paths without a link, such as the fills of intersections, are left out.
 */
const links = (surface: Element) =>
  Array.from(surface.children, (path) => path.getAttribute('kvr-link')).filter(Boolean)

test('each surface type lies under its streets, the better above the worse', () => {
  addStreet(0, 'dirt')
  addStreet(0)
  addStreet(0, 'gravel')
  addStreet(900)
  const order = Array.from(layer().querySelectorAll(':scope > g'), (shape) => {
    const agent = agentOf<StreetSurface>(shape)
    return `${agent.getAgentName()} ${agent.getSurfaceType()}`
  })
  // For each type the surface comes first, then its streets, then the drop target. The types run
  // dirt, gravel, paved, whatever the order of adding.
  expect(order).toEqual(
    [['dirt'], ['gravel'], ['paved', 'paved']].flatMap((streets) => [
      `streetSurface ${streets[0]}`,
      ...streets.map((type) => `street ${type}`),
      `streetDropTarget ${streets[0]}`,
    ]),
  )
  // Keys follow the order of adding: dirt 1, paved 2, gravel 3, paved 4. The two paved streets
  // share one surface.
  expect(surfaces().map((surface) => [surface.getAttribute('fill'), links(surface)])).toEqual([
    ['#FFF2D8', ['1']],
    ['#DCDCDC', ['3']],
    ['#FFFFFF', ['2', '4']],
  ])
})

test('the surface comes and goes with the streets, the same after every undo', () => {
  const texts = [storedText()]
  const ids = [0, 900].map((y) => {
    const { id } = addStreet(y).node
    texts.push(storedText())
    return id
  })
  kavri.diagramManager.shapesSelect(ids)
  kavri.transactor.selectedShapesDelete()
  expect(surfaces()).toEqual([])
  texts.push(storedText())
  // Four texts give the steps 0, 1 and 2. Undoing step i must lead back to texts[i], and redoing
  // it to texts[i + 1].
  const steps = texts.slice(1).map((_, i) => i)
  for (const i of steps.toReversed()) {
    kavri.transactor.transactionUndo()
    expect(storedText()).toBe(texts[i])
  }
  for (const i of steps) {
    kavri.transactor.transactionRedo()
    expect(storedText()).toBe(texts[i + 1])
  }
})

test('a map shows through, but not in what is stored', () => {
  addStreet(0)
  const map = agentOf(kavri.diagramManager.getLayer('map')!)
  const opacity = () => surfaces()[0]!.style.opacity
  map.setMetadata(kvrMeta.mapConfiguration, 'roads')
  publish(Topic.mapSet)
  expect(opacity()).toBe('0.6')
  expect(storedText()).toMatch(/<g kvr-agent="streetSurface"[^>]* style="opacity: 1;?"/)
  // Storing sets the opacity to 1 for the stored text, so this makes sure that the drawing gets
  // its own value back.
  expect(opacity()).toBe('0.6')
  map.removeMetadata(kvrMeta.mapConfiguration)
  publish(Topic.mapRemoved)
  expect(opacity()).toBe('1')
})

test('paths that look as before stay, whatever comes and goes around them', () => {
  const surface = createSurface('paved', '#FFFFFF')
  const set = (...fills: SurfaceFill[]) => {
    agentOf<StreetSurface>(surface).setFillPaths(fills)
    return Array.from(surface.querySelectorAll('path'))
  }
  const street = (key: number, pathData = 'M0,0L9,9'): SurfaceFill => ({ key, role: 'streetFill', pathData })
  const first = set(street(1), street(2, 'M5,5L9,9'))
  // A path with an opacity attribute is dropped by the next setFillPaths, so street 1 gets a new
  // path without one.
  first[0]!.setAttribute('opacity', '0')
  // These are new fill objects, so the path of street 2 can't be found by its record. It is found
  // by its outline, role and link, and kept although its neighbours change.
  const second = set({ role: 'isectFill', pathData: 'M1,1L2,2' }, street(2, 'M5,5L9,9'), street(1))
  expect(second[1]).toBe(first[1])
  const look = second.map((path) =>
    ['kvr-role', 'kvr-link', 'd', 'opacity'].map((name) => path.getAttribute(name)),
  )
  expect(look).toEqual([
    ['isectFill', null, 'M1,1L2,2', null],
    ['streetFill', '2', 'M5,5L9,9', null],
    ['streetFill', '1', 'M0,0L9,9', null],
  ])
  expect(set()).toEqual([])
})

test('streets of old documents give their fills to a surface', () => {
  const streets = [addStreet(0).node, addStreet(900).node]
  for (const street of streets)
    street.insertAdjacentHTML('beforeend', '<path kvr-role="interior" d="M0,0L9,9" fill="#EEEEEE"/>')
  const surface = createStreetSurface(streets)!
  expect([surface.getAttribute('fill'), links(surface)]).toEqual(['#EEEEEE', ['1', '2']])
  // The first call has taken the interiors out of the streets, so none are left to convert.
  expect(createStreetSurface(streets)).toBeNull()
})
