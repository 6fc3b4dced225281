/*
 * Checks which agent class serves an element, how agents are initialized, and what remains stored
 * when a shape is unknown, damaged, or of an older or newer version. Most tests turn a short piece
 * of markup into an element and ask for its agent; some go through a whole drawing, which is
 * opened anew before each test. The classes registered here stay registered for all tests of the
 * file.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openTestDrawing, storedText } from '../diagram/drawing.testing'
import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { subscribe } from '../topic'
import { createSvgElement } from '../utility/UtilitySvg'
import { _MixinLifeCycle } from './mixins/_MixinLifeCycle'
import './allShapes'
import {
  agentClassName,
  agentImplements,
  agentOf,
  hasAgent,
  registerLayer,
  registerShape,
  shapesIn,
} from './agents'
import { compose } from './mixin'
import { _ShapeBase } from './ShapeBase'

beforeEach(() => openTestDrawing())

/**
 * Remembers the version that `upgrade` was called with and writes a value, so a test can see both
 * whether it ran and what was stored.
 */
class Upgraded extends compose(_ShapeBase, _MixinLifeCycle) {
  override version = 3
  declare upgradedFrom?: number
  override upgrade(storedVersion: number) {
    this.upgradedFrom = storedVersion
    this.setMetadata('first', 1)
    return true
  }
}
registerShape('upgraded', Upgraded)
// The lookup raises the first letter of `kvr-agent`, so "testLayer" finds this class.
registerLayer('TestLayer', Upgraded)

/**
 * The parent is an SVG element so that the markup is parsed as SVG. It has no `kvr-agent`, so a
 * layer directly in it doesn't count as part of a shape.
 */
function element(markup: string): SVGElement {
  const parent = createSvgElement('g')
  parent.innerHTML = markup
  return parent.firstElementChild as SVGElement
}

test.each([
  ['<line kvr-agent="square"/>', 'kavri.shape.line'],
  ['<text kvr-agent="square"/>', 'kavri.shape.fallback'],
  ['<rect/>', 'kavri.shape.rect'],
  ['<rect kvr-agent=""/>', 'kavri.shape.rect'],
  ['<rect kvr-agent="square"/>', 'kavri.shape.square'],
  ['<path/>', 'kavri.shape.fallback'],
  ['<path kvr-agent="constructor"/>', 'kavri.shape.fallback'],
  ['<g/>', 'kavri.shape.group'],
  ['<g kvr-agent="upgraded"/>', 'kavri.shape.upgraded'],
  ['<g kvr-agent="testLayer"/>', 'kavri.TestLayer'],
  ['<g kvr-agent="otherLayer"/>', 'kavri.shape.group'],
  ['<g kvr-agent="unknown"/>', 'kavri.shape.group'],
])('%s is served by %s', (markup, className) => {
  expect(agentClassName(element(markup))).toBe(className)
})

test('a layer inside a shape is a group', () => {
  // Any ancestor with a `kvr-agent` rules out the layer class, although "TestLayer" is registered.
  const shape = element('<g kvr-agent="cluster"><g kvr-agent="testLayer"/></g>')
  expect(agentClassName(shape.firstElementChild!)).toBe('kavri.shape.group')
})

test('elements answer for their agents themselves', () => {
  const square = element('<rect kvr-agent="square"/>') as SVGRectElement
  expect(square.kavriAgent()).toBe(agentOf(square))
  expect([square.kavriAgentName(), square.kavriAgentClassName()]).toEqual(['square', 'kavri.shape.square'])
  expect(square.kavriAgentImplements('setCornerRadius')).toBe(true)
  // The root element gets no such methods, as it has no agent.
  expect('kavriAgent' in document.createElementNS('http://www.w3.org/2000/svg', 'svg')).toBe(false)
})

test('what an agent can do is known without making it', () => {
  expect(agentImplements(element('<g kvr-agent="cluster"/>'), 'beforeStore')).toBe(true)
  expect(agentImplements(element('<rect/>'), 'beforeStore')).toBe(false)
  expect(hasAgent(element('<metadata/>'))).toBe(false)
})

test('an unknown kind of shape stays as it is, and is reported once', () => {
  const report = vi.fn()
  subscribe(Topic.exceptionOccurred, report)
  // Two shapes share the unknown name but only one report may come. Reported names are remembered
  // for as long as the module lives, so no earlier test may use "tomorrow".
  const shapes = [1, 2].map(() => element('<rect kvr-agent="tomorrow" x="1"/>'))
  for (const shape of shapes) agentOf(shape).getBoundingBox()
  expect(report).toHaveBeenCalledExactlyOnceWith(expect.any(Error), 1000, 'Shape initialization failed.')
  expect(shapes[0].outerHTML).toContain('<rect kvr-agent="tomorrow" x="1">')
})

test('a damaged shape, and each copy, is a plain one; its file says what it was', () => {
  // This lacks the parts that an axial shape works on, so its `init` fails and the element is
  // marked as damaged.
  const shape = element('<g kvr-agent="axial"><rect width="30" height="20"/></g>')
  kavri.diagramManager.shapeAddOrdered(shape)
  const copy = agentOf(shape).clone()
  expect([shape, copy].map(agentClassName)).toEqual(['kavri.shape.fallback', 'kavri.shape.fallback'])
  expect(agentOf(shape).getBoundingBox()!.Width()).toBe(30)
  // The tag closes right after the name, which shows that the damage mark isn't stored.
  expect(storedText()).toContain('<g kvr-agent="axial"><rect')
})

/**
 * Fails only when asked for its bounds, so the error handling around `init` doesn't catch it.
 */
class Nowhere extends _ShapeBase {
  override getBoundingBox(): never {
    throw new Error('It lies nowhere')
  }
}
registerShape('nowhere', Nowhere)

test.each([
  ['has a core of no known kind', '<g kvr-agent="cluster"><svg kvr-role="core"/></g>'],
  ["can't say where it lies", '<g kvr-agent="nowhere"/>'],
])('a group loads, can be selected and moved although a part %s', (_, part) => {
  const { diagramManager, transactor } = kavri
  const rect = '<rect width="30" height="20"/>'
  const group = `<g kvr-agent="cluster"><g kvr-role="core"><g>${part}</g>${rect}</g></g>`
  // `$&` stands for the matched text, so the group is inserted straight after the tag that has
  // `slayer="base"`.
  expect(diagramManager.diagramLoad(storedText().replace(/slayer="base"[^>]*>/, `$&${group}`))).toBe(true)
  diagramManager.shapesSelectAll()
  transactor.selectedShapesOffset(5, 0)
  const [loaded] = shapesIn(diagramManager.getLayer('base')!)
  // The rectangle spans 0 to 30 and is moved by 5; the failing part adds nothing to the bounds.
  expect(agentOf(loaded!).getBoundingBox()).toMatchObject({ left: 5, right: 35 })
  // Reduces the part to its opening tag without the bracket or slash, since an empty element may
  // be stored in either form.
  expect(storedText()).toContain(part.slice(0, part.indexOf('>')).replace('/', ''))
})

// Without metadata the shape is new and isn't upgraded; metadata without a version gives -1.
// Attributes follow the order in which keys were first set, so there `first` precedes `version`.
test.each([
  ['new', '<g kvr-agent="upgraded"/>', undefined, 'nversion="3"'],
  ['old', '<g kvr-agent="upgraded"><metadata nversion="1"/></g>', 1, 'nversion="3" nfirst="1"'],
  ['without a version', '<g kvr-agent="upgraded"><metadata/></g>', -1, 'nfirst="1" nversion="3"'],
  ['current', '<g kvr-agent="upgraded"><metadata nversion="3"/></g>', undefined, 'nversion="3"'],
])('initialization of a shape that is %s', (_, markup, upgradedFrom, metadata) => {
  const shape = element(markup)
  expect(agentOf(shape, Upgraded).upgradedFrom).toBe(upgradedFrom)
  expect(shape.innerHTML).toBe(`<metadata ${metadata}></metadata>`)
})

test('a shape from a newer program is reported once and kept as it is', () => {
  const report = vi.fn()
  subscribe(Topic.exceptionOccurred, report)
  const shape = element('<g kvr-agent="upgraded"><metadata nversion="4"/></g>')
  // The second call returns the agent whose `init` failed and doesn't run it again, hence the
  // single report.
  expect(agentOf(shape)).toBe(agentOf(shape))
  expect(report).toHaveBeenCalledOnce()
  expect(report.mock.calls[0][0].message).toBe(
    'Unable to complete shape initialization: shape metadata version is > current version.',
  )
  expect(shape.innerHTML).toBe('<metadata nversion="4"></metadata>')
})

test('metadata is written once, when the outermost transaction ends or a save forces it', () => {
  const shape = element('<rect/>')
  const agent = agentOf(shape)
  agent.beginMetaDataTransaction()
  agent.beginMetaDataTransaction()
  agent.setMetadata('size', { width: 5 })
  // Lowers the level from 2 to 1, so nothing is written yet.
  agent.endMetaDataTransaction()
  expect(shape.innerHTML).toBe('')
  // A copy has to include changes that are still collected in an open transaction.
  expect((agent.clone() as Element).innerHTML).toContain('nwidth="5"')
  agent.endMetaDataTransaction()

  const size = agent.getMetadata<{ width: number }>('size')!
  // Changes a copy only, so the stored width stays 5.
  size.width = 6
  expect(agent.getMetadata('size')).toEqual({ width: 5 })
  agent.removeMetadata('size')
  // The removed key stays without a value, which leaves an empty element instead of none.
  expect(shape.innerHTML).toBe('<metadata></metadata>')
})
