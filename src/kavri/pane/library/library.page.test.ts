import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { DiagramEditorWeb } from '../../DiagramEditorWeb'
import { boxes, move, press, release, undoSteps } from '../../editor/editor.testing'
import { createEditor, hostConfig } from '../../editor/host.testing'
import { kavri } from '../../kavri'
import { Topic } from '../../tenum'
import { subscribe } from '../../topic'
import { branch, folder, libraryFile, root, symbol } from './library.testing'

const PICTURE = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-200 -80 400 160"><g transform="scale(1,-1)">
  <g kvr-agent="layer"><metadata slayer="symbol"/><g kvr-agent="cluster">
  <rect kvr-role="core" x="-200" y="-80" width="400" height="160"/></g></g></g></svg>`

const cones = Array.from({ length: 200 }, (_, n) => `Cone ${n}`)

const FILES: Record<string, object> = {
  'Streets.txt': libraryFile(root(folder('Streets', ['Paved'])), symbol('Paved', { toolTip: '0004' })),
  'Field_Measurements.txt': libraryFile(root(folder('Lines', ['Line'])), symbol('Line', { region: 'US' })),
  'Symbols.txt': libraryFile(
    root(branch('Vehicle', ['Car', '<b>Truck'])),
    folder('Car', ['Sedan']),
    folder('<b>Truck', ['Tow Truck', 'Postal Truck']),
    root(folder('Cones', cones)),
    symbol('Sedan', { region: 'US' }),
    ...['Postal Truck', 'Tow Truck', ...cones].map((name) => symbol(name)),
  ),
  'SymbolRings.txt': {},
}

let editor: DiagramEditorWeb
let requested: string[]
let reported: [summary: string | undefined, isSilent: boolean][]

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
const one = (selector: string) => document.querySelector<HTMLElement>(selector)!
const texts = (selector: string) =>
  all(selector)
    .filter((node) => node.checkVisibility())
    .map((node) => node.textContent.trim())
const thumbnails = () => texts('.symbol-thumb-label')
const folders = () => texts('.kavri-symbol-tree span')
const choose = (selector: string, text: string) =>
  userEvent.click(all(selector).find((node) => node.checkVisibility() && node.textContent.trim() === text)!)
const open = (name: string) => choose('.kavri-symbol-tree span', name)
const pictures = () => requested.filter((name) => name.endsWith('.svg'))

async function start(): Promise<void> {
  editor = createEditor()
  // No message may cover the pane.
  editor.on('exception', () => {})
  requested = []
  reported = []
  subscribe(Topic.exceptionOccurred, (_error, _number, summary, _detail, isSilent = false) => {
    reported.push([summary, isSilent])
  })
  editor.startup({ ...hostConfig, userSettings: { excludedSymbolRegions: [] } })
  await vi.waitFor(() => expect(all('.symbol-thumb-image')).toHaveLength(1))
  await vi.waitFor(() => expect(all('#symbols-tree li')).not.toEqual([]))
}

beforeEach(async () => {
  localStorage.clear()
  vi.stubGlobal('fetch', async (address: string) => {
    const name = address.split('/').at(-1)!
    requested.push(name)
    if (name === 'Gone.svg') return new Response('', { status: 404 })
    if (name.endsWith('.svg')) return new Response(PICTURE)
    return FILES[name]
      ? new Response(`\uFEFF${JSON.stringify(FILES[name])}`)
      : new Response('', { status: 500 })
  })
  await start()
})

afterEach(() => vi.unstubAllGlobals())

test('the buttons choose the layer, which can be undone; a layer without its file is empty', async () => {
  expect(one('#kavriRight').offsetWidth).toBe(206)
  expect([texts('.navElemSel'), texts('.kavri-tree-selected'), thumbnails()]).toEqual([
    ['Streets'],
    ['Streets'],
    ['Paved'],
  ])
  expect([one('.symbol-thumb').title, reported.length]).toEqual(['', 1])
  await choose('.navElem', 'Structures')
  expect([kavri.diagramManager.getActiveLayerName(), folders(), thumbnails()]).toEqual(['structures', [], []])
  await userEvent.keyboard('{Control>}z{/Control}')
  expect([texts('.navElemSel'), thumbnails()]).toEqual([['Streets'], ['Paved']])
  one('#measurement-layer').focus()
  await userEvent.keyboard('{Enter}')
  expect(thumbnails()).toEqual(['Line'])
  editor.executeCommand('hideLayer', 'structures')
  expect(texts('.navElem')).toEqual(['Streets', 'Symbols', 'Measurements'])
  editor.executeCommand('showLayer', 'structures')
  expect(texts('.navElem')).toHaveLength(4)
})

test('one folder is open at a time, and names the one that was chosen in it', async () => {
  await choose('.navElem', 'Symbols')
  expect([folders(), thumbnails()]).toEqual([['Favorites', 'Vehicle', 'Cones', 'Labels'], []])
  await open('Vehicle')
  await open('<b>Truck')
  expect([texts('.kavri-tree-selected'), folders().length]).toEqual([['Vehicle (<b>Truck)'], 4])
  const lines = () => Math.round(one('#symbols-tree .kavri-tree-selected').clientHeight / 20)
  expect(lines()).toBe(1)
  one('#kavriRight').style.width = '130px'
  expect([lines(), one('#symbols-tree .kavri-symbol-tree').scrollWidth <= 130]).toEqual([2, true])
  await choose('.navElem', 'Streets')
  await choose('.navElem', 'Symbols')
  expect(thumbnails()).toEqual(['Tow Truck', 'Postal Truck'])
  await open('Vehicle (<b>Truck)')
  expect([folders().slice(1, 4), thumbnails()]).toEqual([['Vehicle', 'Car', '<b>Truck'], []])
  await open('Vehicle')
  expect(folders()).toHaveLength(4)
})

test('new settings hide what they exclude, and leave the layer alone', async () => {
  await choose('.navElem', 'Symbols')
  await open('Vehicle')
  requested = []
  editor.set('userSettings', { excludedSymbolRegions: [], dimInactiveLayer: false })
  expect(requested).toEqual([])
  editor.set('userSettings', { excludedSymbolRegions: ['US'] })
  await vi.waitFor(() => expect(folders()).toEqual(['Favorites', 'Vehicle', '<b>Truck', 'Cones', 'Labels']))
  expect(kavri.diagramManager.getActiveLayerName()).toBe('symbols')
  await choose('.navElem', 'Measurements')
  expect(thumbnails()).toEqual(['Line'])
})

test('pictures are asked for as they come into view', async () => {
  await choose('.navElem', 'Symbols')
  requested = []
  await open('Cones')
  await vi.waitFor(() => expect(all('.symbol-thumb-image')).toHaveLength(25))
  one('#symbol-thumbs-container').scrollTop = 100_000
  await vi.waitFor(() => expect(pictures()).toContain('Cone_199.svg'))
  expect(pictures()).not.toContain('Cone_100.svg')
})

test('a symbol is searched for, and is a favorite also after a restart', async () => {
  await choose('.navElem', 'Symbols')
  await open('Labels')
  await userEvent.type(one('input[name=symbolSearchSelect]'), 'tow truck{Enter}')
  await vi.waitFor(() => expect(all('.symbol-action-dropdown button')).toHaveLength(2))
  expect([thumbnails(), folders()]).toEqual([['Tow Truck', 'Postal Truck'], []])
  await userEvent.click(one('.symbol-action-dropdown button'))
  await choose('.kvr-ui-menu-label', 'Make Favorite')
  const frame = () => getComputedStyle(one('.symbol-thumb-svg')).border
  expect(frame()).toBe('2px solid rgb(255, 215, 0)')
  await userEvent.click(one('.symbol-action-dropdown button'))
  await choose('.kvr-ui-menu-label', 'Symbol Info')
  expect((one('.infoTextArea') as HTMLTextAreaElement).value).toBe(
    'ID: Tow_Truck\nName: Tow Truck\nCollection: Common\nRegion: All\nRing: No',
  )

  await start()
  await choose('.navElem', 'Symbols')
  await open('Favorites')
  await vi.waitFor(() => expect(frame()).toBe('2px solid rgb(255, 215, 0)'))
  await userEvent.click(one('.symbol-action-dropdown button'))
  await choose('.kvr-ui-menu-label', 'Remove Favorite')
  expect([thumbnails(), editor.get('preferences')]).toEqual([[], '{"favorites":[]}'])
})

test('by keys a symbol comes to the middle of the view, where they go on with it', async () => {
  await choose('.navElem', 'Symbols')
  await userEvent.type(one('input[name=symbolSearchSelect]'), 'sedan{Enter}')
  await vi.waitFor(() => expect(thumbnails()).toEqual(['Sedan']))
  await userEvent.keyboard('{Tab}{Tab}')
  expect(document.activeElement!.ariaLabel).toBe('Sedan')
  await userEvent.keyboard('{Enter}')
  const middle = () => kavri.diagramManager.getSelectedShapesBbox()?.Center()
  const view = kavri.diagramManager.getViewportCenter()
  await vi.waitFor(() => expect(middle()?.distance(view)).toBeLessThan(0.01))
  await userEvent.keyboard('{Shift>}{ArrowRight}{/Shift}')
  expect([middle()!.x > view.x, undoSteps()]).toEqual([true, 3])
})

test('after a click on a symbol, keys still mean the drawing', async () => {
  await userEvent.click(one('.symbol-thumb-svg'))
  await userEvent.keyboard(' {Enter}')
  expect([document.activeElement!.id, undoSteps()]).toEqual(['kavri-editor-main', 0])
})

test('a favorite whose symbol is gone can be removed', async () => {
  const favorite = { id: 'Gone', name: 'Gone', type: 'symbol', filename: 'Gone' }
  editor.set('preferences', JSON.stringify({ favorites: [favorite] }))
  await choose('.navElem', 'Symbols')
  await open('Favorites')
  await vi.waitFor(() => userEvent.click(one('.symbol-action-dropdown button')))
  await choose('.kvr-ui-menu-label', 'Remove Favorite')
  expect([thumbnails(), editor.get('preferences')]).toEqual([[], '{"favorites":[]}'])
})

test('a search says when it finds nothing, and Cancel brings the folder back', async () => {
  await choose('.navElem', 'Symbols')
  await open('Labels')
  const box = one('input[name=symbolSearchSelect]')
  await userEvent.type(box, 'zebra')
  await vi.waitFor(() => expect(texts('.kvr-sym-mgr-msg')).toEqual(['No matching symbols found']))
  await userEvent.clear(box)
  await vi.waitFor(
    () => expect(texts('.kvr-sym-mgr-msg')).toEqual(['Enter a search to find symbols.']),
    10_000,
  )
  await choose('#kavri-symbols-search button', 'Cancel')
  expect([texts('.kvr-sym-mgr-msg'), folders().length]).toEqual([[], 4])
  expect(document.activeElement!.id).toBe('kavri-editor-main')
  await vi.waitFor(() => expect(thumbnails()).toHaveLength(5))
})

test('what the host tells shows at once; a name that leads elsewhere is not asked for', async () => {
  await choose('.navElem', 'Symbols')
  await open('Labels')
  editor.set('caseData', { unitLabels: ['"A"', 'B'] })
  editor.set('caseData', { unitLabels: ['<i>"C"'] })
  expect([thumbnails(), one('.symbol-thumb').dataset.kavriSymName]).toEqual([['<i>"C"'], '<i>"C"'])
  editor.set('requiredSymbols', { symbols: [{ filename: '../secret', label: 'Odd' }] })
  requested = []
  await open('Required Symbols')
  expect([thumbnails(), requested]).toEqual([['Odd'], []])
  expect(reported.at(-1)).toEqual(['Unable to get symbol ../secret', true])
  editor.set('requiredSymbols', { symbols: [] })
  expect([folders()[0], thumbnails()]).toEqual(['Favorites', []])
})

test('the picture drags the symbol, at its size, to where it is dropped; the label does not', async () => {
  const middleOf = (selector: string) => {
    const { x, y, width, height } = one(selector).getBoundingClientRect()
    return [x + width / 2, y + height / 2] as const
  }
  await press(middleOf('.symbol-thumb-label'))
  await move([500, 400])
  expect(all('.kvr-ui-avatar')).toEqual([])
  await release([500, 400])

  await press(middleOf('.symbol-thumb-svg'))
  await move([600, 300])
  await move([500, 400])
  const width = one('.kvr-ui-avatar svg').getBoundingClientRect().width
  expect(width).toBeCloseTo(Math.round(420 * kavri.diagramManager.getPixelsPerUserUnit()))
  const [x, y] = middleOf('.kvr-ui-avatar svg')
  expect(Math.hypot(x - 500, y - 400)).toBeLessThan(2)
  await release([500, 400])
  const at = kavri.diagramManager.clientPtToUserPt({ x: 500, y: 400 })
  const [[left, bottom]] = boxes()
  expect(Math.hypot(left + 200 - at.x, bottom + 80 - at.y)).toBeLessThan(3)
  expect([undoSteps(), all('.kvr-ui-avatar, .symbol-thumb-selected')]).toEqual([1, []])
})
