/*
 * Loads the axe checker into a real browser page and runs it over the editor's main view, its
 * libraries, dialogs and property pages. A test opens something, gathers faults as strings and
 * expects an empty list, so a failure prints the rule and the element at fault. Where the keyboard
 * matters, the rings of controls are compared with and without focus as well. A fresh editor is
 * started before each test, but the set of property pages already tried lives as long as the
 * module and is shared by the runs of the last test.
 */
import script from 'axe-core/axe.min.js?raw'
import { tabbable } from 'tabbable'
import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { startEditor } from '../editor/host.testing'
import { GeocodeUI } from '../gis/location/MapGeocodeUI'
import { MapTypeDialog } from '../gis/map/MapTypeDialog'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { samples } from '../shape/samples.testing'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { ImportXYMeasurementsDialog } from './ImportXYMeasurementsDialog'
import { OpenRowsDialog } from './OpenRowsDialog'
import { MoveStructureDialog, ScaleImageDialogInstructions } from './questions'
import { ScaleImageDialogSize } from './ScaleImageDialogSize'
import { ViewNameDialog } from './ViewNameDialog'
import { WallLengthDialog } from './WallLengthDialog'

/**
 * Menus and dialogs may stay in the document while closed, so hidden matches are dropped. The
 * result is an array taken at the time of the call: a loop over it isn't disturbed by what its
 * clicks add.
 */
const all = (selector: string) =>
  [...document.querySelectorAll<HTMLElement>(selector)].filter((node) => node.checkVisibility())
const one = (selector: string) => document.querySelector<HTMLElement>(selector)!

interface Violation {
  id: string
  impact: string
  nodes: { html: string }[]
}

/** Only this part of the checker is used here. */
declare const axe: {
  run(within: Element | Document, options: object): Promise<{ violations: Violation[] }>
}

// The script runs as a classic one, which gives the page its global `axe`. Transitions are off
// because `findUnseen` reads styles right after `focus()`: during a transition the ring would
// still have its old value, and the control would count as one without a ring.
document.head.append(
  Object.assign(document.createElement('script'), { textContent: script }),
  Object.assign(document.createElement('style'), { textContent: '* { transition: none !important }' }),
)

/** What fades has another contrast. */
async function settle(): Promise<void> {
  // An endless animation never finishes, so waiting for it would hang the test. A cancelled one
  // rejects its `finished` promise, which is no fault here.
  const fades = document.getAnimations().filter((it) => it.effect!.getComputedTiming().endTime !== Infinity)
  await Promise.all(fades.map(({ finished }) => finished.catch(() => {})))
}

/** The ring that tells where the keyboard is, on a control or around it. Lines of a light gray are too faint for that. */
const ringOf = (control: Element) =>
  [control, control.parentElement!, control.parentElement!.parentElement!].map((node) => {
    // The computed style is live, so its values are read out here as strings, to be compared after
    // the focus has moved.
    const { boxShadow, outline } = getComputedStyle(node)
    return [boxShadow, outline]
  })

/** Controls without a ring when the keyboard is on them. */
function findUnseen(within: Element): string[] {
  // The focus is taken away first, or the control that has it would be measured with its ring in
  // both rounds and be reported wrongly. It goes back there at the end.
  const before = document.activeElement as HTMLElement
  before.blur()
  // The rings at rest are read for the whole list before any control gets the focus. A ring on the
  // parent or grandparent counts too, as when a wrapper is outlined for its input.
  const controls = tabbable(within).map((control) => ({ control, ring: `${ringOf(control)}` }))
  const unseen = controls.filter(({ control, ring }) => {
    control.focus()
    return `${ringOf(control)}` === ring
  })
  before.focus()
  return unseen.map(({ control }) => `focus: ${control.outerHTML}`)
}

/** Serious faults for people without a mouse, or who can't see the page: each by its rule and element. */
async function findFaults(within: Element | Document = document): Promise<string[]> {
  await settle()
  // Faults are told by their HTML, so the checker needn't work out selectors for them.
  const { violations } = await axe.run(within, { resultTypes: ['violations'], selectors: false })
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`))
}

let editor: ReturnType<typeof startEditor>
beforeEach(async () => {
  document.documentElement.lang = 'en'
  editor = startEditor()
  // Starting goes on after `startEditor` has returned; the tests may click once the overlay is
  // gone.
  await expect.poll(() => all('#kavri-overlay')).toEqual([])
})

test.each(['home', 'draw', 'views', 'map'])('the main view, with the tab %s and its menus', async (tab) => {
  one(`#kvr-navTab-${tab}`).click()
  const faults = await findFaults()
  for (const button of all('.kavriEditor [aria-haspopup=menu]')) {
    // A menu is checked while it is open, then closed by Escape so that the next pass finds its
    // own menu alone.
    button.click()
    for (const menu of all('[role=menu]')) faults.push(...(await findFaults(menu)))
    await userEvent.keyboard('{Escape}')
  }
  expect(faults).toEqual([])
})

test('the card on which maps are chosen', async () => {
  one('#kavri-autodraw-map-configure').click()
  await expect.poll(() => all('.kavri-autodraw-go-home')).not.toEqual([])
  expect(findUnseen(one('#kavri-autodraw-flyouts'))).toEqual([])
})

test.each(['structures', 'symbols', 'measurement'])('the library of %s', async (layer) => {
  one(`#${layer}-layer`).click()
  await expect.poll(() => all(`#${layer}-tree li`)).not.toEqual([])
  // The last entry of the tree is chosen, which can be done once the list has been filled.
  all(`#${layer}-tree li span`).at(-1)!.click()
  await expect.poll(() => all('.symbol-thumb')).not.toEqual([])
  expect(await findFaults()).toEqual([])
})

test.each<[string, () => void]>([
  ['printing', () => editor.executeCommand('printDiagram')],
  ['exporting', () => editor.executeCommand('exportImage')],
  ['the error log', () => editor.executeCommand('showErrorLog')],
  ['the about box', () => publish(Topic.showAboutBox)],
  ['an error', () => editor.showExceptionMessage(1, 'It failed.', 'Why')],
  ['a search for places', () => new GeocodeUI().show(undefined as never, false, undefined, () => {})],
  ['kinds of maps', () => new MapTypeDialog({ name: 'any', choices: [['a', 'Aerial', 'jpeg']] }).show('a')],
  ['points that are not recorded', () => new OpenRowsDialog().show(['1'], () => {})],
  ['structures to move', () => new MoveStructureDialog().show(() => {})],
  ['how to scale a picture', () => new ScaleImageDialogInstructions().show(() => {})],
  ['the size of a picture', () => new ScaleImageDialogSize().show(() => {})],
  ['the name of a view', () => new ViewNameDialog().show(() => {})],
  [
    'the length of a wall',
    () =>
      new WallLengthDialog().show({
        // A wall of 120 inches without `redraw`: the dialog disables its redraw button, and
        // `tabbable` leaves disabled controls out.
        getLength: () => 120,
        getDialogPosition: () => undefined,
        setLength: () => true,
        stop() {},
      }),
  ],
  [
    'measured points from a file',
    () =>
      new ImportXYMeasurementsDialog({ onImport() {}, onChangeFile() {} }).show(
        { rows: [['1', '2', '3', 'Shoe']] },
        { zero: { x: 0, y: 0 }, rotation: 90 },
      ),
  ],
])('%s', async (_, open) => {
  open()
  await expect.poll(() => all('.kavriDialog, .kvr-ui-toaster')).not.toEqual([])
  const [window] = all('.kavriDialog, .kvr-ui-toaster')
  const faults = [...(await findFaults(window)), ...findUnseen(window!)]
  // The pages behind the other tabs are hidden from the first check, so the window is checked
  // again after a click on each tab. A window without tabs skips this.
  for (const tab of all('.kavriDialog [role=tab]')) {
    tab.click()
    faults.push(...(await findFaults(window)), ...findUnseen(window!))
  }
  expect(faults).toEqual([])
})

/** Property pages and their pop-ups that have been tried. */
const seen = new Set<string>()

test.each(Object.entries(samples))('the properties of: %s', async (_, place) => {
  const shape = place()
  const pages = agentOf(shape).getPropertyUI()
  // Several shapes can share one property page. It is tried with the first of them, and the runs
  // for the others end here without a check.
  if (!pages || seen.has(pages)) return
  seen.add(pages)
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(shape.id)
  editor.executeCommand('editProperties')
  await settle()
  const [dialog] = all('.kavriPropertyDialog')
  const faults: string[] = []
  // `undefined` stands for the tab that is open from the start; the others are clicked in turn.
  for (const tab of [undefined, ...all('.kavriPropertyDialog [role=tab]').slice(1)]) {
    tab?.click()
    faults.push(...(await findFaults(dialog!)))
    for (const button of all('.kavriPropertyDialog [aria-haspopup]')) {
      // Pop-ups are told apart by the class of the element around their button, and go into the
      // same set as the pages. The second click closes the pop-up again.
      const kind = button.parentElement!.className
      if (seen.has(kind)) continue
      seen.add(kind)
      button.click()
      faults.push(...(await findFaults(all('.kvr-ui-popup')[0])))
      button.click()
    }
  }
  // The dialog is asked for by itself because `findFaults(undefined)` falls back to the whole
  // document: a dialog that didn't open could otherwise pass unnoticed.
  expect([dialog !== undefined, faults]).toEqual([true, []])
})
