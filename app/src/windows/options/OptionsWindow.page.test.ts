import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { isAutoDrawConfiguration, isGisConfiguration } from '../../../../src/kavri/mapping/configuration'
import { USER_CONFIG_DEFAULTS } from '../../utility/configDefaults'
import { setLocale } from '../../utility/i18n'
import type { MessageBoxOptions } from '../../utility/remoteFunctions'
import { OptionsWindow } from './OptionsWindow'
import type { Options } from './options'

let written: Partial<Options>
let boxes: MessageBoxOptions[]
let shell: ReturnType<typeof makeShell>

function makeShell(stored: Record<string, unknown>) {
  const store = {
    get: (key: string) => structuredClone({ ...USER_CONFIG_DEFAULTS, ...stored, ...written }[key]),
    set: vi.fn((key: string, value: unknown) => void Object.assign(written, { [key]: value })),
  }
  return {
    stores: { user: store, window: store },
    isFolder: async (path: string) => path === '/shared',
    chooseFolder: vi.fn<() => Promise<string | undefined>>(),
    showMessageBox: async (box: MessageBoxOptions) => boxes.push(box),
    openExternal: vi.fn(),
    announce: vi.fn(async () => {}),
    useEnglish: () => setLocale('en-US', {}),
    close: vi.fn(),
  }
}

function open(stored: Record<string, unknown> = {}): void {
  ;[written, boxes] = [{}, []]
  shell = makeShell(stored)
  const container = document.createElement('div')
  document.body.replaceChildren(container)
  new OptionsWindow(container, shell)
}

const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
const tick = (name: string, role: 'checkbox' | 'radio' = 'checkbox') =>
  page.getByRole(role, { name, exact: true }).click()
const field = (id: string) => document.getElementById(id) as HTMLInputElement
const title = () => document.querySelector('h1')!.textContent
const warning = () => document.querySelector('.bubble')?.textContent
const details = () => boxes.splice(0).map(({ detail }) => detail)

async function type(input: HTMLElement, text: string): Promise<void> {
  await userEvent.fill(input, text)
  input.blur()
}

afterEach(() => {
  vi.useRealTimers()
  setLocale('en-US', {})
})

test('a lane that is too narrow is refused and nothing is written; a good one reaches the editors', async () => {
  const message = "The Travel Lane Width setting must be a value between 3' and 50'."
  open()
  await press('Street')
  await type(field('laneWidth'), "2'")
  expect(warning()).toBe(message)
  for (const name of ['Street', 'Print', 'OK']) await press(name)
  expect([details(), title(), written]).toEqual([[message, message, message], 'Street Options', {}])
  await type(field('laneWidth'), '11')
  expect(field('laneWidth').value).toBe("11'")
  await press('OK')
  const { userSettings, gisConfiguration, autoDraw } = written
  expect([userSettings?.laneWidth, Object.keys(written).length, boxes]).toEqual(["11'", 7, []])
  expect(shell.announce).toHaveBeenCalledWith({
    userSettings,
    gisConfiguration,
    autoDrawConfiguration: autoDraw,
  })
  expect(shell.close).toHaveBeenCalledOnce()
})

test('Cancel writes and tells nothing; a write that fails keeps the window and its edits', async () => {
  open()
  await tick('Use white as initial fill color')
  shell.stores.user.set.mockImplementationOnce(() => {
    throw new Error('The disk is full.')
  })
  await press('OK')
  expect([details(), shell.close.mock.calls]).toEqual([[expect.stringContaining('The disk is full.')], []])
  await expect.element(page.getByLabelText('Use white')).toBeChecked()
  await press('Cancel')
  expect([written, shell.announce.mock.calls, shell.close.mock.calls.length]).toEqual([{}, [], 1])
})

test('what the options of a program started twice have changed stays, but for what is edited here', async () => {
  open({ userSettings: { laneWidth: '12ft', shoulderWidth: '6ft' }, usUOM: 'feetAndInches' })
  await press('Street')
  await type(field('laneWidth'), '11')
  const elsewhere = { laneWidth: "10'", shoulderWidth: "5'", dirOfTravel: 'reverse' }
  Object.assign(written, { userSettings: elsewhere, usUOM: 'feetAndTenths', maximizeOnStartup: true })
  await press('OK')
  expect(written).toMatchObject({
    userSettings: { ...elsewhere, laneWidth: "11'" },
    usUOM: 'feetAndTenths',
    maximizeOnStartup: true,
  })
})

test('Enter presses OK at once, and after a click beside the controls', async () => {
  for (const prepare of [() => {}, () => page.getByRole('heading').first().click()]) {
    open()
    await prepare()
    await userEvent.keyboard('{Enter}')
    await vi.waitFor(() => expect(shell.close).toHaveBeenCalledOnce())
  }
})

test('a bare number of feet is as long under the metric system, also at a limit', async () => {
  open({ userSettings: { uom: 'feetAndTenths', laneWidth: '11', stripeWidth: "10'", shoulderWidth: null } })
  await press('Locale')
  await userEvent.selectOptions(field('measurementSystem'), 'Metric')
  await press('Street')
  expect([field('laneWidth').value, field('stripeWidth').value]).toEqual(['3.35m', '3.05m'])
  field('stripeWidth').focus()
  await press('Editor')
  expect([document.querySelector('[name=uom]'), field('textSize').value]).toEqual([null, '20cm'])
  await tick('Always', 'radio')
  await press('OK')
  const lengths = { laneWidth: "11'", stripeWidth: "10'", shoulderWidth: "6'", textSize: '20cm' }
  expect([written.userSettings, written.measurementSystem]).toEqual([{ uom: 'meters', ...lengths }, 'metric'])
})

test('a button that is held goes on stepping, past the limit with a warning that ends by itself', async () => {
  open({ userSettings: { laneWidth: '48ft' } })
  await press('Street')
  vi.useFakeTimers()
  const plus = field('laneWidth').nextElementSibling!
  plus.dispatchEvent(new PointerEvent('pointerdown'))
  vi.advanceTimersByTime(399)
  expect([field('laneWidth').value, warning()]).toEqual(["50'", undefined])
  vi.advanceTimersByTime(1)
  plus.dispatchEvent(new PointerEvent('pointerleave'))
  vi.advanceTimersByTime(3999)
  expect([field('laneWidth').value, warning()]).toEqual(["51'", expect.stringContaining("3' and 50'")])
  vi.advanceTimersByTime(1)
  expect(warning()).toBeUndefined()
})

test('numbers of the export stay within their limits, and the margin within the picture', async () => {
  open()
  await press('Export')
  await userEvent.selectOptions(field('format'), 'JPEG Image (*.jpg)')
  await userEvent.type(field('imageQuality'), '{ArrowUp}{ArrowUp}')
  expect([field('imageQuality').value, warning()]).toEqual(['0.95', undefined])
  await type(field('width'), 'abc')
  await type(field('margin'), '51')
  await press('OK')
  expect(details()).toEqual(['Please correct the margin setting using a value between 0 and 50.'])
  await type(field('margin'), '50')
  await press('OK')
  const changed = { width: 100, margin: 50, imageQuality: 0.95, format: 'image/jpeg' }
  expect(written.userSettings?.exportOptions).toMatchObject({ ...changed, resolutionUnit: 'inch' })
})

test('the folder is written only when its text changes, and then asks for a restart', async () => {
  const templates = { custom: true, enableManagement: false }
  open({ templates })
  await press('Template')
  await type(field('templatePath'), '  ')
  await press('Choose Folder')
  await press('OK')
  expect([written.templates, boxes]).toEqual([templates, []])
  await type(field('templatePath'), '/file')
  await expect.poll(warning).toContain('Must be a valid directory.')
  await press('OK')
  expect(details()).toEqual([expect.stringContaining('"Template Path"')])
  shell.chooseFolder.mockResolvedValue('/shared')
  await press('Choose Folder')
  await press('OK')
  expect(written.templates).toEqual({ location: '/shared', custom: true, enableManagement: true })
  expect(boxes.map((box) => box.title)).toEqual(['Restart Required'])
})

test('what was wrong from the start can be reached to be mended; several errors are numbered', async () => {
  open({
    templates: { custom: true, location: '/gone' },
    userSettings: { uom: 'metres', stripeGapLength: '99ft' },
  })
  await press('Print')
  expect(details()[0]).toMatch(/^1\) The Dash Gap .*50'\.\n\n2\) The "Template Path".*button\.\n$/)
  await press('Street')
  await type(field('stripeGapLength'), '9')
  await press('Template')
  await type(field('templatePath'), '')
  await press('OK')
  expect(written.userSettings).toEqual({ uom: 'feetAndInches', stripeGapLength: "9'" })
})

test('maps: the last problem comes first, keys are masked, and the editor takes what is stored', async () => {
  const tiled = { schemeId: 'Tiled', options: { layerUrl: 'https://tiles.example' } }
  const inputs = (id: string) => [...field(id).querySelectorAll<HTMLInputElement>('.settings input')]
  open({ gisConfiguration: { mapSchemes: [tiled] } })
  await press('Map')
  await tick('Azure', 'radio')
  for (const name of ['Google', 'ESRI Custom']) await tick(name)
  await type(field('maxZoom'), '5')
  await press('OK')
  expect(details()[0]).toMatch(/^1\) .*Max Zoom.*2\) .*"URL".*3\) The Google map.*4\) The Azure geolocation/s)
  expect(inputs('geocoders').map(({ type, disabled }) => disabled || type)).toEqual([
    true,
    true,
    true,
    'password',
  ])
  await type(inputs('geocoders')[3], 'one')
  await type(inputs('mapSources')[0], 'two')
  await type(field('maxZoom'), '20x')
  await page.getByLabelText('URL 2').fill('https://esri.example')
  await press('OK')
  expect(written.gisConfiguration).toEqual({
    geoCodeScheme: { schemeId: 'Azure', options: { key: 'one' } },
    mapSchemes: [
      tiled,
      { schemeId: 'Google', options: { key: 'two' } },
      {
        schemeId: 'ESRI Custom',
        options: { key: '', maxZoomLevel: 20, layerUrls: ['https://esri.example'] },
      },
    ],
  })
  expect(isGisConfiguration(written.gisConfiguration)).toBe(true)
})

test('an installation without maps has no pane for them', async () => {
  open({ gisConfiguration: null })
  await press('OK')
  expect([document.querySelectorAll('nav button').length, written.gisConfiguration]).toEqual([9, null])
})

test('Auto Draw: open street data comes first, and only its kinds of shapes need a restart', async () => {
  open()
  await press('Auto Draw')
  await tick('Open Street Maps')
  await tick('Open Street Maps')
  await page.getByPlaceholder('Open Street Maps - Custom URL').fill('https://overpass.example')
  await press('OK')
  expect([written.autoDraw?.dataSources?.map(({ schemeId }) => schemeId), boxes]).toEqual([
    ['OSM', 'VectorTile'],
    [],
  ])
  await page.getByLabelText('Parking').click()
  await press('OK')
  const options = { overpassEndpoint: 'https://overpass.example', include: { parking: true, streets: true } }
  expect([written.autoDraw?.dataSources?.[0].options, boxes.length]).toMatchObject([options, 1])
  expect(isAutoDrawConfiguration(written.autoDraw)).toBe(true)
})

test('collections: a missing list is stored at once, without the edits of other panes', async () => {
  open({ userSettings: { laneWidth: '11ft' } })
  await tick('Gray inactive layers')
  await press('Symbol Collection')
  const twelve = `AircraftMilitary FireSafetyPlan VostralRail MappingHazmat MappingMarkings MappingWildLand
    MarineWaterRescue ObjectsShoring ObjectsSuppression RadiationTools VehicleFire VehicleMilitary`.split(
    /\s+/,
  )
  expect(written).toEqual({ userSettings: { laneWidth: '11ft', excludedSymbolCollections: twelve } })
  await press('Select None')
  const ticks = Array.from(
    document.querySelectorAll<HTMLInputElement>('.list input'),
    ({ checked }) => checked,
  )
  expect(new Set(ticks)).toEqual(new Set([false]))
  await press('Restore Defaults')
  for (const name of ['Vehicle Fire', 'NHTSA', 'DWI']) await tick(name)
  setLocale('zh-TW', {})
  await press('Symbol Region')
  await tick('臺灣')
  await press('OK')
  expect(written.userSettings).toMatchObject({
    excludedSymbolCollections: [...twelve.filter((id) => id !== 'VehicleFire'), 'NHTSA', 'DWI'],
    excludedSymbolRegions: ['EG', 'ES', 'GB', 'IT', 'MS-Metric', 'SA'],
  })
})
