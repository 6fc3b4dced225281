/*
 * Holds two tables of named visits, whose entries make a visit for an editor. An arrival has two
 * halves: `ask` runs the user's action inside `keepAnswers` and stores the function that this
 * gives back, and `come` calls it, so other things can happen in between. A look has `come`, and
 * the grid has `ask` as well. The actions reach the drawing through the global `kavri` and the
 * dialogs through the document, and the visits for a car need `parkCar` to have put one on the
 * active layer.
 */
import { vi } from 'vitest'
import type { DiagramEditorWeb } from '../../kavri/DiagramEditorWeb'
import { look, type Visit } from '../../kavri/diagram/steady.testing'
import { symbolAddress } from '../../kavri/diagram/symbolAddress'
import { kavri } from '../../kavri/kavri'
import { nls } from '../../kavri/nls'
import { shapesIn } from '../../kavri/shape/agents'
import { Topic } from '../../kavri/tenum'
import { publish } from '../../kavri/topic'
import { parseSvg } from '../../kavri/utility/parseSvg'
import { keepAnswers } from './keepAnswers'
import { lookAtPrintWindow, outputs, storedFor } from './outputs'
import { select } from './places'

export const PICTURE =
  'data:image/svg+xml,' +
  encodeURIComponent(
    '<svg xmlns="http://www.w3.org/2000/svg" width="80" height="50"><rect width="80" height="50"/></svg>',
  )

const shapes = () => shapesIn(kavri.diagramManager.getActiveLayer()!)

/** One of the library, which has other sides there. */
const findCar = () => shapes().find((shape) => shape.querySelector('metadata[ssource^=Midsize_Sedan]'))

/** Some arrivals are for it. */
export async function parkCar(): Promise<void> {
  // The layer changes first because `findCar` searches the active layer, so a car that is already
  // parked there is found and not dropped twice.
  kavri.transactor.changeLayer('symbols')
  if (findCar()) return
  // The car is looked up right after this, so the drop has to be complete when `publish` returns.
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

/** They cover a part of the drawing as long as they are to be seen. Rows that can't be recorded are dropped. */
export async function closeProperties(): Promise<void> {
  void kavri.diagramManager.host.shapePropertyDialog.hide()
  // Each poll clicks the button that drops rows if it is showing, since that question may come up
  // at some point while the dialog closes. A dialog that isn't in the document at all counts as
  // closed.
  await vi.waitUntil(() => {
    const buttons = Array.from(document.querySelectorAll<HTMLElement>('.kavriDialog button'))
    const drop = buttons.find((one) => one.textContent.includes(nls.nlsXYMeasurementMarkerGrid.dropRows))
    if (drop?.checkVisibility()) drop.click()
    return !document.querySelector('.kavriPropertyDialog')?.checkVisibility()
  }, 60_000)
}

const arrival = (ask: Parameters<typeof keepAnswers>[0]): Visit => {
  // Does nothing until `ask` has finished. `come` reads the variable when it is called, so it gets
  // the function stored last and not this first one.
  let letGo = async () => {}
  return {
    ask: async () => {
      letGo = await keepAnswers(ask)
    },
    come: () => letGo(),
  }
}

/** What the user has asked for comes. */
export const arrivals: Readonly<Record<string, (editor: DiagramEditorWeb) => Visit>> = {
  'a picture': () => arrival(() => kavri.transactor.imageImport(PICTURE)),
  'another side of a car': (editor) =>
    arrival(() => {
      select([findCar()!.id])
      editor.executeCommand('nextAspect')
    }),
  'decoded data': (editor) =>
    arrival(async (keep) => {
      const data = DECODED.map(([Variable, Value]) => ({ Variable, Value }))
      // The service is registered before the dialog opens, so it is there when Decode is clicked.
      // Its answer passes through `keep` and repeats the VIN that was asked for.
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

/** Somebody looks on, or the user himself does. */
export const looks: Readonly<Record<string, (editor: DiagramEditorWeb) => Visit>> = {
  saving: (editor) => ({ come: () => outputs.save!(editor) }),
  'the print window': (editor) => ({ come: () => lookAtPrintWindow(editor) }),
  'the grid': (editor) => ({
    ask: () => editor.executeCommand('enableGrid', false),
    come: () => editor.executeCommand('enableGrid', true),
  }),
  'a host that stores': (editor) => ({ come: () => storedFor(editor) }),
  'a host that makes a picture': (editor) => ({
    // The callbacks become a promise, so the visit lasts until the picture is delivered and fails
    // if the export does.
    come: () =>
      new Promise((resolve, reject) => editor.exportImage({ width: 50, height: 50 }, resolve, reject)),
  }),
  'a look': () => ({ come: look }),
}
