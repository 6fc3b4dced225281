import { vi } from 'vitest'
import type { DiagramEditorWeb } from '../../kavri/DiagramEditorWeb'
import type { Chance } from '../../kavri/diagram/randomEdits.testing'
import { disturbed, look, type Visit } from '../../kavri/diagram/steady.testing'
import { symbolAddress } from '../../kavri/diagram/symbolAddress'
import { kavri } from '../../kavri/kavri'
import { shapesIn } from '../../kavri/shape/agents'
import { asCroppable } from '../../kavri/shape/roles'
import { Topic } from '../../kavri/tenum'
import { publish } from '../../kavri/topic'
import { parseSvg } from '../../kavri/utility/parseSvg'
import { move, type Point, press, release } from './input'
import { keepAnswers } from './keepAnswers'
import { lookAtPrintWindow, outputs, storedFor } from './outputs'
import { around, inside, isInside, pointOn, select, show, somewhere } from './places'

export const PICTURE =
  'data:image/svg+xml,' +
  encodeURIComponent(
    '<svg xmlns="http://www.w3.org/2000/svg" width="80" height="50"><rect width="80" height="50"/></svg>',
  )

/** What is chosen for a drag, and where that begins. */
type Work = [choose: () => unknown, from: Point]

const shapes = () => shapesIn(kavri.diagramManager.getActiveLayer()!)

/** Nothing where a press would miss it, and move the view. */
function take(find: () => Element | undefined, chance: Chance, choose: () => unknown): Work | undefined {
  choose()
  const taken = find()
  const from = taken && pointOn(taken, chance)
  return from && isInside(taken, from) ? [choose, from] : undefined
}

const pullHandle = (chance: Chance, choose: () => unknown) =>
  take(() => chance.of(Array.from(document.querySelectorAll('#kvr-handles > *'))), chance, choose)

const works: Readonly<Record<string, (chance: Chance, editor: DiagramEditorWeb) => Work | undefined>> = {
  'draws a shape': (chance, editor) => {
    const tool = chance.of(['line', 'rect', 'ellipse', 'callout', 'dimensionLine', 'streetStraight'])
    return [() => editor.executeCommand(`draw_${tool}`), somewhere(chance)]
  },
  'drags a shape': (chance) =>
    take(
      () => chance.of(shapes()),
      chance,
      () => select([]),
    ),
  'pulls a handle': (chance) => {
    const shape = chance.of(shapes())
    return shape && pullHandle(chance, () => select([shape.id]))
  },
  'crops a picture': (chance) => {
    const coreOf = (shape: Element) => shape.querySelector('[kvr-agent=image]')
    const picture = chance.of(shapes().filter(coreOf))
    const crop = () => {
      select([picture!.id])
      asCroppable(coreOf(kavri.diagramManager.findById(picture!.id)!)!)!.activateCropMode()
    }
    return picture && pullHandle(chance, crop)
  },
}

/** One of the library, which has other sides there. */
const findCar = () => shapes().find((shape) => shape.querySelector('metadata[ssource^=Midsize_Sedan]'))

async function parkCar(): Promise<void> {
  kavri.transactor.changeLayer('symbols')
  if (findCar()) return
  publish(Topic.dropSymbolCenter, parseSvg(await (await fetch(symbolAddress('Midsize_Sedan'))).text())!)
  select([findCar()!.id])
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'VIN', value: '1' })
}

const DECODED = Object.entries({
  Type: 'Sedan/Saloon',
  TypeId: '13',
  Make: 'FORD',
  Model: 'Fusion',
  Year: '2019',
})

/** They cover a part of the drawing as long as they are to be seen. */
async function closeProperties(): Promise<void> {
  publish(Topic.closePropertyUI)
  await vi.waitUntil(() => !document.querySelector('.kavriPropertyDialog')?.checkVisibility(), 60_000)
}

const arrival = (ask: Parameters<typeof keepAnswers>[0]): Visit => {
  let letGo = async () => {}
  return {
    ask: async () => {
      letGo = await keepAnswers(ask)
    },
    come: () => letGo(),
  }
}

const arrivals: Readonly<Record<string, (editor: DiagramEditorWeb) => Visit>> = {
  'a picture': () => arrival(() => kavri.transactor.imageImport(PICTURE)),
  'another side of a car': (editor) =>
    arrival(() => {
      select([findCar()!.id])
      editor.executeCommand('nextAspect')
    }),
  'decoded data': (editor) =>
    arrival(async (keep) => {
      const data = DECODED.map(([Variable, Value]) => ({ Variable, Value }))
      const service = editor.on('decodeVINs', ([vin]: string[]) => keep(Promise.resolve([{ vin, data }])))
      select([findCar()!.id])
      editor.executeCommand('editProperties')
      const find = (selector: string, text: string) =>
        Array.from(document.querySelectorAll<HTMLElement>(selector)).find((one) =>
          one.textContent.includes(text),
        )
      find('[role=tab]', 'Vehicle Data')!.click()
      await vi.waitUntil(() => find('.kavriVINSelector button', 'Decode'), 60_000)
      find('.kavriVINSelector button', 'Decode')!.click()
      service!.remove()
      await closeProperties()
    }),
  "a host's shapes": (editor) =>
    arrival(() => {
      const { latitude, longitude } = kavri.diagramManager.getMapLayer().getLocation()!
      const symbols = [{ symbolName: 'Fire_Hydrant', point: { lat: latitude, lon: longitude } }]
      const fail = (error: Error) => {
        throw error
      }
      editor.addShapesFromJSON(JSON.stringify({ source: 'host', symbols }), () => {}, fail)
    }),
}

const looks: Readonly<Record<string, (editor: DiagramEditorWeb) => Visit>> = {
  saving: (editor) => ({ come: () => outputs.save!(editor) }),
  'the print window': (editor) => ({ come: () => lookAtPrintWindow(editor) }),
  'the grid': (editor) => ({
    ask: () => editor.executeCommand('enableGrid', false),
    come: () => editor.executeCommand('enableGrid', true),
  }),
  'a host that stores': (editor) => ({ come: () => storedFor(editor) }),
  'a host that makes a picture': (editor) => ({
    come: () =>
      new Promise((resolve, reject) => editor.exportImage({ width: 50, height: 50 }, resolve, reject)),
  }),
  'a look': () => ({ come: look }),
}

/** Does the same with and without something that arrives meanwhile, or that looks on. */
export async function beDisturbed(chance: Chance, editor: DiagramEditorWeb): Promise<string> {
  publish(Topic.terminateDraw)
  await closeProperties()
  const [name, makeVisit] = chance.of(Object.entries(chance.upTo(2) < 1 ? arrivals : looks))
  if (/car|data/.test(name)) await parkCar()
  if (!kavri.diagramManager.getMapLayer().getLocation())
    kavri.transactor.setLocation({ latitude: 45, longitude: 8 })
  const [busy, begin] = chance.of(Object.entries(works))
  const work = begin(chance, editor)
  if (!work) return `nobody ${busy}`
  const [choose, from] = work
  const [over, to] = [60, 150].map((reach) => inside(around(from, reach, chance))) as [Point, Point]
  const gesture = [choose, () => press(from), () => move(over), () => move(to), () => release(to)]
  // Who saves while he holds the button ends the drag.
  const after = name in arrivals ? 1 + Math.floor(chance.upTo(gesture.length - 1)) : 1
  const said = `${name} after part ${after} for who ${busy} ${[from, over, to].map(show).join(' ')}`
  const faults = await disturbed(gesture, makeVisit(editor), after)
  if (faults.length) throw new Error(`${said}: ${faults.join('\n')}`)
  return said
}
