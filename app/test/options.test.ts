import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { beforeEach, describe, expect, test } from 'vitest'
import { appVersion } from '../src/utility/constants'
import { getUserDataPath } from '../src/utility/paths'
import { display, drawStreet, press, runWithPages, until } from './program.testing'
import { home } from './settings.testing'

const file = join(getUserDataPath(), 'config.json')

function writeSettings(settings: object): void {
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, JSON.stringify({ version: appVersion, ...settings }))
}

async function start() {
  const running = await runWithPages()
  const find = (name: string) =>
    until(() => running.context.pages().find((page) => page.url().includes(name)))
  // Whether a window may close is the program's question, not Playwright's.
  running.context.on('dialog', () => {})
  return {
    ...running,
    find,
    readBox: async () => (await find('messageBox')).locator('#detail:not(:empty)').textContent(),
  }
}

beforeEach(() => rmSync(file, { force: true }))

describe.skipIf(!display)('in the running program', () => {
  test('a refused setting is named and left in its file; the options mend it and reach the open editor', async () => {
    writeSettings({ userSettings: { uom: 'metres', shoulderWidth: '5ft' } })
    const before = readFileSync(file, 'utf8')
    const { editor, find, readBox, answer } = await start()
    expect(await readBox()).toContain(`${file}\n"uom": "metres"\n`)
    await answer('OK')
    expect(readFileSync(file, 'utf8')).toBe(before)

    await editor.click('#kvr-tbar-openOptions')
    const options = await find('optionsWindow')
    await options.getByRole('button', { name: 'Street' }).click()
    await options.fill('#laneWidth', "11'")
    await options.keyboard.press('Tab')
    await press(options, 'OK')
    await until(() => options.isClosed())
    await drawStreet(editor)
    const widths = await editor
      .locator('[kvr-agent="street"] lane')
      .evaluateAll((lanes) => lanes.map((lane) => lane.getAttribute('nwidth')))
    expect(widths).toEqual(['132', '132'])
  })

  test('a template that is drawn and saved is one file, and a second program offers it', async () => {
    const location = mkdtempSync(join(home, 'shared'))
    writeSettings({ templates: { custom: true, location, enableManagement: true } })
    const { editor, find, answer } = await start()
    const colleague = await start()
    await editor.click('#kvr-tbar-manageTemplates')
    const manager = await find('templateManagement')
    await manager.getByText('Create New Template').click()
    await manager.fill('[name=name]', '../../x')
    await manager.fill('[name=groupName]', 'Ramps')
    await manager.click('.thumbnail')
    await drawStreet(manager)
    await manager.getByRole('button', { name: 'Update', exact: true }).click()

    await manager.evaluate(() => void fetch('/async-function', { method: 'POST', body: '["close"]' }))
    await answer('No')
    await manager.getByRole('button', { name: 'Save', exact: true }).click()
    const groups = () =>
      colleague.editor.evaluate(async () => (await fetch('service:/templates/groups/en')).text())
    await until(async () => (await groups()) === '["Ramps"]')
    expect(readdirSync(location)).toHaveLength(1)

    await colleague.editor.getByText('Start with a template').click()
    await colleague.editor.getByRole('button', { name: '../../x' }).dblclick()
    await colleague.editor.locator('[kvr-agent="street"]').waitFor({ state: 'attached' })
  })
})
