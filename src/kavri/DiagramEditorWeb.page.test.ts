import { beforeEach, expect, test, vi } from 'vitest'
import { startupKeys } from './config'
import { DiagramEditorWeb } from './DiagramEditorWeb'
import { createEditor, hostConfig, startEditor } from './editor/host.testing'
import { kavri } from './kavri'
import { Toolbar } from './pane/toolbar'
import { Topic } from './tenum'
import { publish, subscribe } from './topic'

const overlay = () => document.getElementById('kavri-overlay')!

// What is reported is written to the console too.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))

/** Errors that the host is told of. */
function collectReports(editor = startEditor()): unknown[][] {
  const reports: unknown[][] = []
  editor.on('exception', (...report: unknown[]) => void reports.push(report.slice(1)))
  return reports
}

test('the editor starts in this order', () => {
  const editor = createEditor()
  const order: string[] = []
  const note = (name: string) => () => void order.push(name)
  const set = vi.spyOn(editor, 'set').mockImplementation((name) => void order.push(name))
  editor.on('getServiceInformation', async () => note('service asked')())
  subscribe(Topic.zoomReset, note('drawing ready'))
  subscribe(Topic.setDefaultLayer, note('first layer'))
  editor.on('favoritesInitialize', note('favorites'))
  const config = Object.fromEntries([...startupKeys].reverse().map((key) => [key, undefined]))
  editor.startup({ ...config, ...hostConfig })
  expect(order).toEqual([...startupKeys, 'service asked', 'drawing ready', 'first layer', 'favorites'])
  set.mockRestore()
})

test('the cover goes once the service has told its version', async () => {
  startEditor()
  expect(getComputedStyle(overlay()).display).toBe('flex')
  await vi.waitFor(() => expect(getComputedStyle(overlay()).display).toBe('none'))
  expect(document.querySelector('#kavriHeader #kavri-toolbar')).not.toBeNull()
  expect(document.querySelector('#kavriContent > #kavri-editor-main > #kvr-svgroot')).not.toBeNull()
})

test.each([
  ['another version', '{"productVersion":"25.1"}', 'The editor is version 25.0. The server is version 25.1.'],
  ['no version', '{}', 'The service does not tell its version.'],
  ['a mobile editor takes any version', '{"productVersion":"9.9","productType":"nativeMobile"}', undefined],
])('the service answers with %s', async (_, answer, failure) => {
  const editor = createEditor()
  editor.on('getServiceInformation', async () => answer)
  editor.startup(hostConfig)
  const detail = () => document.querySelector('#kavri-overlay-startup-message-detail')?.textContent
  if (failure) await vi.waitFor(() => expect(detail()).toBe(failure))
  else await vi.waitFor(() => expect(overlay().style.display).toBe('none'))
})

test('the element stays as large as the page has made it', () => {
  const { domNode } = startEditor()
  domNode.style.height = '400px'
  expect(domNode.offsetHeight).toBe(400)
})

test('a start that is refused says why, and can be tried again', () => {
  const editor = createEditor()
  const start = (config?: object) => () => editor.startup(config as typeof hostConfig)
  editor.domNode.style.display = 'none'
  expect(start(hostConfig)).toThrow('The editor cannot be started because')
  editor.domNode.style.display = ''
  expect(start()).toThrow('Editor configuration required.')
  expect(start({ userId: 'a' })).toThrow('The serviceUrl is required.')
  expect(start({ serviceUrl: '', userId: '' })).toThrow('The userId is required.')
  const pen = { ...hostConfig, pointerDevice: 'pen', beginZIndex: 50 }
  expect(start(pen)).toThrow('Exception in set(pointerDevice). Must be a string value of (touch|mouse|auto)')
  expect(() => editor.isDiagramEmpty()).toThrow('The editor has not been started')
  start(hostConfig)()
  expect(overlay().style.zIndex).toBe('3050')
  expect(start(hostConfig)).toThrow('The editor has already been started.')
})

const makeElement = () => {
  const element = document.body.appendChild(document.createElement('div'))
  element.style.height = '400px'
  return element
}

test.each<[string, (element: HTMLElement) => void]>([
  ['was never asked for', (element) => void new DiagramEditorWeb(undefined, element)],
  ['had no element', () => void new DiagramEditorWeb(undefined, null as unknown as undefined)],
  [
    'was refused',
    (element) => new DiagramEditorWeb(undefined, element).startup({ ...hostConfig, userId: '' }),
  ],
  [
    'came in a hidden tab',
    (element) => {
      element.style.display = 'none'
      new DiagramEditorWeb(undefined, element).startup(hostConfig)
    },
  ],
  [
    'broke off in the middle',
    (element) => {
      vi.spyOn(Toolbar.prototype, 'startup').mockImplementationOnce(() => {
        throw new Error('broken')
      })
      new DiagramEditorWeb(undefined, element).startup(hostConfig)
    },
  ],
])('after a start that %s, the next one works, in the same element or in another', (_, fail) => {
  createEditor().destroy()
  for (const isSame of [true, false]) {
    const element = makeElement()
    try {
      fail(element)
    } catch {}
    element.style.display = ''
    const next = new DiagramEditorWeb(undefined, isSame ? element : makeElement())
    next.startup(hostConfig)
    expect([next.isDiagramEmpty(), document.querySelectorAll('#kvr-svgroot').length]).toEqual([true, 1])
    next.destroy()
  }
})

test('one editor leaves another alone, be it running or gone', async () => {
  const first = startEditor()
  expect(() => new DiagramEditorWeb(undefined, makeElement())).toThrow('EditorState is already initialized')
  expect(first.isDiagramEmpty()).toBe(true)
  const text = await new Promise<string>((resolve, reject) => {
    first.store({}, (stored) => resolve(stored!), reject)
  })
  first.destroy()
  const second = new DiagramEditorWeb(undefined, makeElement())
  first.destroy()
  expect(() => first.startup(hostConfig)).toThrow('The editor has been destroyed.')
  second.startup(hostConfig)
  expect(() => first.load(text, vi.fn(), vi.fn())).toThrow('The editor has not been started')
  expect(second.isDiagramEmpty()).toBe(true)
  second.destroy()
})

test('a host always gets one answer', () => {
  const editor = startEditor()
  const reports = collectReports(editor)
  const [done, failed] = [vi.fn(), vi.fn()]
  const broken = vi.spyOn(kavri.diagramManager, 'getDiagramVersion').mockImplementation(() => {
    throw new Error('broken')
  })
  editor.load('<svg/>', done, failed)
  expect([done.mock.calls.length, failed.mock.calls.length, reports.length]).toEqual([0, 1, 1])
  broken.mockRestore()

  const failing = vi.fn(() => {
    throw new Error('The host failed')
  })
  editor.store({}, failing, failed)
  expect([failing.mock.calls.length, failed.mock.calls.length, reports.length]).toEqual([1, 1, 2])
  expect(() => editor.store({}, done, undefined as never)).toThrow('onError callback required.')
})

test('a host that fails to handle an error is told once', () => {
  const editor = startEditor()
  const handler = vi.fn(() => {
    throw new Error('The host failed')
  })
  const registration = editor.on('exception', handler)
  publish(Topic.exceptionOccurred, new Error('first'))
  expect(handler).toHaveBeenCalledTimes(1)
  registration!.remove()
  publish(Topic.exceptionOccurred, new Error('second'))
  expect(handler).toHaveBeenCalledTimes(1)
  expect(document.querySelector('#kavri-msg-toaster')?.textContent).toContain('second')
})

test('only events that somebody tells of can be handled', () => {
  const editor = startEditor()
  const reports = collectReports(editor)
  expect(editor.on('noSuchEvent', () => {})).toBeUndefined()
  expect(editor.on('openOptions', () => {})).toBeDefined()
  expect(reports).toEqual([])
  expect(editor.on('getLocationAndMap', () => {})).toBeUndefined()
  expect(reports[0]![2]).toBe('Invalid event handler registration for getLocationAndMap.')
})

test('the cover shows only while something takes long', () => {
  startEditor()
  publish(Topic.startupComplete)
  vi.useFakeTimers()
  const isCovered = () => overlay().style.display !== 'none'
  publish(Topic.editorOperationInProgress, 'Drawing')
  publish(Topic.editorOperationInProgress, 'Something else')
  vi.advanceTimersByTime(499)
  expect(isCovered()).toBe(false)
  vi.advanceTimersByTime(1)
  expect(isCovered()).toBe(true)
  expect(overlay().textContent).toContain('Drawing')
  publish(Topic.editorOperationComplete)
  expect(isCovered()).toBe(true)
  publish(Topic.editorOperationComplete)
  publish(Topic.editorOperationComplete)
  expect(isCovered()).toBe(false)
  publish(Topic.editorOperationInProgress)
  publish(Topic.editorOperationComplete)
  vi.advanceTimersByTime(1000)
  expect(isCovered()).toBe(false)
  vi.useRealTimers()
})

const cell = { caption: 'Case', value: '17' }

test.each([
  ['vehicle-data', 'not json', 'Unable to set vehicle data, value is not an object or a JSON string'],
  ['vehicleData', 5, 'Unable to set vehicle data, value is not an object or a JSON string'],
  ['vehicleData', { vehicles: [{ label: 'A' }] }, 'The vehicle data is invalid.'],
  ['requiredSymbols', 5, 'Unable to set required symbols'],
  ['gisConfiguration', '{', 'The map configuration is invalid.'],
  ['autoDrawConfiguration', 5, 'value must be null, undefined or an Auto Draw configuration object.'],
  [
    'printedDiagramHeader',
    { title: 'A', header: [[cell], [cell], [cell], [cell]] },
    'only contain three rows.',
  ],
  ['printedDiagramHeader', { header: [[cell]] }, 'The print header configuration is invalid'],
  ['userSettings', { noSuchSetting: 1 }, 'Invalid user setting "noSuchSetting".'],
  ['showToolbar', true, 'The editor has been started (startup() has been called).'],
  ['diagramLocation', { latitude: 91, longitude: 0 }, 'latitude must be between -90 and 90'],
  ['diagramLocation', null, 'location must be an object or undefined'],
  ['minMapWidth', 'wide', 'Invalid measurement value: wide'],
  ['serviceTimeout', 1, 'The serviceTimeout property is obsolete.'],
])('%s refuses %j', (name, value, reason) => {
  const editor = startEditor()
  expect(() => editor.set(name, value)).toThrow(`Exception in set(${name}). `)
  expect(() => editor.set(name, value)).toThrow(reason)
})

test('what a host sets can be read back, and stays its own', () => {
  const editor = startEditor()
  const header = { title: 'Report', header: [[cell]] }
  editor.set('printedDiagramHeader', JSON.stringify(header))
  expect(editor.get('printedDiagramHeader')).toEqual(header)
  editor.set('printedDiagramHeader', undefined)
  expect(editor.get('printedDiagramHeader')).toBeNull()
  const preferences = '{"favorites":[{"id":"Van","name":"Van","type":"symbol","filename":"Van"}]}'
  editor.set('preferences', preferences)
  expect(editor.get('preferences')).toBe(preferences)
  editor.set('minMapHeight', '30.48 m')
  expect([editor.get('minMapWidth'), editor.get('minMapHeight')]).toEqual([200, 100])
  editor.set('ownWord', 7)
  expect(editor.get('own-word')).toBe(7)
})

test('refused settings leave the former ones in force', () => {
  const editor = startEditor()
  const former = { uom: 'meters', laneWidth: '4 m' }
  editor.set('userSettings', former)
  expect(() => editor.set('userSettings', { uom: 'furlongs' })).toThrow('furlongs')
  expect([editor.get('userSettings'), editor.get('uom')]).toEqual([former, 'meters'])
  // A unit that the host has chosen by itself is no setting, and holds all the same.
  editor.set('uom', 'feetAndInches')
  expect(() => editor.set('userSettings', { uom: 'furlongs', dimInactiveLayer: false })).toThrow('furlongs')
  expect([editor.get('userSettings'), editor.get('uom')]).toEqual([former, 'feetAndInches'])
  expect(() => editor.set('userSettingDefaults', { uom: 'furlongs' })).toThrow('furlongs')
  editor.set('userSettings', {})
  editor.set('userSettings', { uom: 'feetAndInches' })
})

test('a change of settings that shows in the diagram has to be stored', () => {
  const editor = startEditor()
  const told = vi.fn()
  subscribe(Topic.userSettingsChange, told)
  vi.spyOn(kavri.diagramManager, 'isDiagramEmpty').mockReturnValue(false)
  editor.set('userSettings', { uom: 'feetAndInches', dimInactiveLayer: false })
  expect([told.mock.calls.length, editor.isDiagramDirty()]).toEqual([1, false])
  editor.set('userSettings', { uom: 'meters', dimInactiveLayer: false })
  expect([told.mock.calls.length, editor.isDiagramDirty(), editor.get('uom')]).toEqual([2, true, 'meters'])
  editor.set('userSettings', { uom: 'feetAndInches' })
})

test('vehicles whose numbers cannot be decoded are kept as given', async () => {
  const editor = startEditor()
  const vehicles = [{ label: 'Unit 1', data: [{ name: 'VIN', value: ' 1HG ' }] }]
  const numbers: unknown[] = []
  editor.on('decodeVINs', async (given: unknown[]) => {
    numbers.push(...given)
    throw new Error('no network')
  })
  editor.set('vehicleData', { vehicles, decodeVINs: true })
  const kept = [{ label: 'Unit 1', VIN: '1HG', data: [{ name: 'VIN', value: '1HG', id: 0 }] }]
  await vi.waitFor(() => expect(editor.get('vehicleData')).toEqual({ vehicles: kept, decodeVINs: true }))
  expect(numbers).toEqual(['1HG'])

  const decoded = [{ vin: '1HG', data: [{ Variable: 'Make', Value: 'M'.repeat(40) }] }]
  editor.on('decodeVINs', async () => decoded)
  const completed = await new Promise((resolve, reject) => editor.lookupVINs({ vehicles }, resolve, reject))
  const make = { name: 'Make', value: 'M'.repeat(30), show: true }
  expect(completed).toEqual({ vehicles: [{ label: 'Unit 1', data: [vehicles[0]!.data[0], make] }] })
  expect(vehicles[0]!.data).toHaveLength(1)
})
