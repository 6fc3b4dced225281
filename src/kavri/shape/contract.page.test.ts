import { beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../diagram/testDrawing'
import { kavri } from '../kavri'
import { flipType, Topic, TransactionType } from '../tenum'
import { publish } from '../topic'
import { GeomPoint } from '../utility/GeomPoint'
import './allShapes'
import { agentClassName, agentOf, hasAgent, registeredShapes } from './agents'
import { addStreetWithMedian } from './medianEndcap/sample'
import type { WithCore } from './mixins/_MixinCore'
import type { WithText } from './mixins/_MixinText'
import { samples } from './samples'
import type { ShapeAgent } from './types'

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

/** Every kind of shape keeps what the document, the modes and the commands rely on. */

beforeEach(() => openTestDrawing())

test('every registered kind has a sample', () => {
  const seen = new Set<string>()
  for (const make of [...Object.values(samples), addStreetWithMedian]) {
    make()
    // Surfaces of streets lie beside them.
    publish(Topic.userSettingsChange)
    for (const element of kavri.diagramManager.viewport.querySelectorAll('*')) {
      if (hasAgent(element)) seen.add(agentClassName(element))
    }
  }
  expect(registeredShapes().filter((name) => !seen.has(`kavri.shape.${name}`))).toEqual([])
})

describe.each(Object.entries(samples))('%s', (_, make) => {
  let id: string

  beforeEach(() => {
    id = make().id
    if (agent().canAttachText()) agentOf<ShapeAgent & WithText>(shape()).setTextContent('Unit 1')
    kavri.diagramManager.shapeSelectById(id)
  })

  const shape = () => kavri.diagramManager.findById(id)!
  const agent = () => agentOf(shape())
  const markup = () => shape().outerHTML
  const look = () => {
    const { left, right, top, bottom } = agent().getBoundingBox()!
    return [left, right, top, bottom]
  }
  const expectLook = (expected: number[], message?: string) =>
    expect(look(), message).toEqual(expected.map((edge) => expect.closeTo(edge, 4)))

  /** Changes the shape by a command; its undo and redo give back exactly what was there. */
  function edit(change: (agent: ShapeAgent) => void): void {
    const before = markup()
    const action = function (this: ShapeAgent) {
      change(this)
    }
    const command = new kavri.command.ShapeChange({ idShape: id, action })
    kavri.transactor.run(TransactionType.shapeChange, () => command.execute() && [command])
    const after = markup()
    kavri.transactor.transactionUndo()
    expect(markup()).toBe(before)
    kavri.transactor.transactionRedo()
    expect(markup()).toBe(after)
  }

  test('undone, the drawing is empty', () => {
    const drawn = markup()
    kavri.transactor.transactionUndo()
    expect(shape()).toBeNull()
    kavri.transactor.transactionRedo()
    expect(markup()).toBe(drawn)
  })

  test('moves by what it is told', () => {
    if (!agent().supportsFullShapeEditorOps()) return
    const [left, right, top, bottom] = look()
    edit((agent) => agent.offset(10, -20))
    expectLook([left + 10, right + 10, top - 20, bottom - 20])
  })

  test('turns about a point and back', () => {
    const before = look()
    const pivot = new GeomPoint(-50, 70)
    edit((agent) => agent.rotate(90, pivot))
    edit((agent) => agent.rotate(-60, pivot))
    edit((agent) => agent.rotate(-30, pivot))
    expectLook(before)
  })

  test('flipped twice, it is as before', () => {
    if (!agent().canFlip()) return
    for (const kind of Object.values(flipType)) {
      const before = look()
      edit((agent) => agent.flip(kind))
      edit((agent) => agent.flip(kind))
      expectLook(before)
    }
  })

  test('each handle changes it, and its position record puts it back', () => {
    if (agent().supportsFullShapeEditorOps()) agent().rotate(20)
    const start = agent().getPosition()
    const before = markup()
    for (const handle of agent().getDragHandleDefs()) {
      agent().dragHandle(start, handle, 0, 0, { suppressHandleSnap: true })
      const unmoved = look()
      agent().dragHandle(start, handle, 25, 15, { bFinal: true })
      expect(markup(), handle.idHandle).not.toBe(before)
      agent().setPosition(start!)
      expect(markup(), handle.idHandle).toBe(before)
      expectLook(unmoved, handle.idHandle)
    }
  })

  test('texts, arrowheads and the like follow every property', () => {
    // The line width of a crosswalk is that of its stripes, which have properties of their own.
    if ('setOutsideStripeWidth' in agent()) return
    for (const [name, value] of Object.entries(PROPERTIES)) {
      if (!(`set${name}` in agent())) continue
      kavri.transactor.changeAttributeSelectedShapes({ attributeName: name, value })
      const changed = markup()
      agentOf<Partial<WithCore>>(shape()).refreshNonCoreElements?.()
      expect(markup(), name).toBe(changed)
    }
  })

  test('a copy looks the same and is a shape of its own', () => {
    const copy = agent().clone()
    kavri.transactor.shapeAddOrdered(copy)
    const before = markup()
    agentOf(copy).offset(30, 40)
    expect(agentOf(copy).getBoundingBox()!.left).toBeCloseTo(look()[0] + 30, 4)
    expect(markup()).toBe(before)
  })

  test('stored and loaded, it is the same', () => {
    agent().rotate(33)
    kavri.diagramManager.shapeUnselectById(id)
    const stored = storedText()
    const before = look()
    const kind = agentClassName(shape())
    expect(kavri.diagramManager.diagramLoad(stored)).toBe(true)
    expect(storedText()).toBe(stored)
    const shapes = document.querySelectorAll('#kvr-diagram [id^="kvr-s-"]')
    id = Array.from(shapes).find((one) => agentClassName(one) === kind)!.id
    expectLook(before)
  })
})
