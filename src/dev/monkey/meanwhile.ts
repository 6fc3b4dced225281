/*
 * Picks a random piece of work and a random visit, and has `disturbed` compare the work with and
 * without the visit between its parts. A work first finds out whether it is possible at present,
 * then gives its gesture as a list of functions to be run later. Chance is asked only while the
 * gesture is built, never inside its parts, so that running them again presses the same places.
 */
import { vi } from 'vitest'
import type { DiagramEditorWeb } from '../../kavri/DiagramEditorWeb'
import type { Chance } from '../../kavri/diagram/randomEdits.testing'
import { disturbed } from '../../kavri/diagram/steady.testing'
import { EditorState } from '../../kavri/EditorState'
import { kavri } from '../../kavri/kavri'
import { shapesIn } from '../../kavri/shape/agents'
import { asCroppable } from '../../kavri/shape/roles'
import { Topic } from '../../kavri/tenum'
import { publish } from '../../kavri/topic'
import { key, move, type Point, press, release } from './input'
import { around, inside, inView, isInside, middleOf, pointOn, select, somewhere } from './places'
import { arrivals, closeProperties, looks, parkCar } from './visits'

/** What the user chooses, and how he goes on with the pointer. */
type Gesture = (() => unknown)[]
/**
 * Undefined means that there is nothing to do this work on at present; `beDisturbed` reports that
 * and doesn't fail.
 */
type Work = (chance: Chance, editor: DiagramEditorWeb) => Gesture | undefined | Promise<Gesture | undefined>

const shapes = () => shapesIn(kavri.diagramManager.getActiveLayer()!)

function drag(places: readonly [Point, Point, Point], keys: readonly 'ctrl'[] = []): Gesture {
  const [from, over, to] = places
  return [
    () => press(from, { keys }),
    () => move(over, { keys }),
    () => move(to, { keys }),
    () => release(to, { keys }),
  ]
}

/**
 * Both later places are measured from the start, not from each other. They are kept inside the
 * drawing area, while the start stays exactly where the press has to meet something.
 */
const wayFrom = (place: Point, chance: Chance) =>
  [place, inside(around(place, 60, chance)), inside(around(place, 150, chance))] as const

/** Nothing where a press would miss it, and move the view. */
function dragWhat(
  find: () => Element | undefined,
  choose: () => unknown,
  chance: Chance,
): Gesture | undefined {
  // Runs once here because what `find` looks for, such as handles, may be there only after the
  // choice. It is also the first part of the gesture, which thus makes its own selection when it
  // is run.
  choose()
  const taken = find()
  const from = taken && pointOn(taken, chance)
  // `pointOn` may fall back to the middle of the box, which for a bent line can lie beside it.
  if (!from || !isInside(taken, from)) return undefined
  return [choose, ...drag(wayFrom(from, chance), chance.of([[], [], ['ctrl']]))]
}

const dragHandle = (choose: () => unknown, chance: Chance) =>
  dragWhat(() => chance.of(Array.from(document.querySelectorAll('#kvr-handles > *'))), choose, chance)

/** Where a layer lacks the tool, nothing: the drag would move the view. */
function drawWith(
  tool: string,
  editor: DiagramEditorWeb,
  chance: Chance,
  then: Gesture = [],
): Gesture | undefined {
  // The tool is tried out first: if the observer is still 'ready' after the command, no drawing
  // has begun. The trial is ended before the gesture is returned, since the gesture chooses the
  // tool again itself.
  const choose = () => editor.executeCommand(`draw_${tool}`)
  choose()
  const isOff = EditorState.activeObserverName === 'ready'
  publish(Topic.terminateDraw)
  return isOff ? undefined : [choose, ...drag(wayFrom(somewhere(chance), chance)), ...then]
}

const works: Readonly<Record<string, Work>> = {
  'draws a shape': (chance, editor) => {
    const tool = chance.of([
      ...['line', 'rect', 'ellipse', 'callout'],
      ...['dimensionLine', 'streetStraight'],
    ])
    return drawWith(tool, editor, chance)
  },
  'writes a text': (chance, editor) =>
    drawWith('textBox', editor, chance, [() => key('a'), () => key('b'), closeProperties]),
  'drags a shape': (chance) =>
    dragWhat(
      () => chance.of(shapes()),
      () => select([]),
      chance,
    ),
  'pulls a handle': (chance) => {
    const shape = chance.of(shapes())
    return shape && dragHandle(() => select([shape.id]), chance)
  },
  'crops a picture': (chance) => {
    const coreOf = (shape: Element) => shape.querySelector('[kvr-agent=image]')
    const picture = chance.of(shapes().filter(coreOf))
    // Looks the picture up by its id on each run, so it doesn't depend on the element found above
    // still being the one in the drawing.
    const crop = () => {
      select([picture!.id])
      asCroppable(coreOf(kavri.diagramManager.findById(picture!.id)!)!)!.activateCropMode()
    }
    return picture && dragHandle(crop, chance)
  },
  'drags from the library': async (chance) => {
    const pictures = Array.from(document.querySelectorAll('.symbol-thumb-svg')).filter(inView)
    const picture = chance.of(pictures)
    if (!picture) return undefined
    // The wait comes before the places are taken, so the gesture starts with a thumbnail that has
    // finished loading.
    await vi.waitUntil(() => !picture.querySelector('.symbol-thumb-spinner'), 60_000)
    return [() => select([]), ...drag([middleOf(picture), somewhere(chance), somewhere(chance)])]
  },
}

/** Does the same with and without something that arrives meanwhile, or that looks on. */
export async function beDisturbed(chance: Chance, editor: DiagramEditorWeb): Promise<string> {
  // A tool or a properties window left from an earlier step would otherwise take part in the
  // gesture.
  publish(Topic.terminateDraw)
  await closeProperties()
  const [name, makeVisit] = chance.of(Object.entries(chance.upTo(2) < 1 ? arrivals : looks))
  if (/car|data/.test(name)) await parkCar()
  // A location that is already there is kept.
  if (!kavri.diagramManager.getMapLayer().getLocation())
    kavri.transactor.setLocation({ latitude: 45, longitude: 8 })
  const [busy, begin] = chance.of(Object.entries(works))
  const gesture = await begin(chance, editor)
  if (!gesture) return `nobody ${busy}`
  // Who saves while he holds the button ends the drag.
  const after = name in arrivals ? 1 + Math.floor(chance.upTo(gesture.length - 1)) : 1
  const said = `${name} after part ${after} for who ${busy}`
  // Any fault becomes an error that names visit, part and work; `play` catches it and returns it
  // as the failure of the step.
  const faults = await disturbed(gesture, makeVisit(editor), after)
  if (faults.length) throw new Error(`${said}: ${faults.join('\n')}`)
  return said
}
