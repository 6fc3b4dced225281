import { execFileSync } from 'node:child_process'
import { copyFileSync, existsSync, mkdirSync, mkdtempSync, symlinkSync, writeFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { display, drawStreet, example, isServed, returnTo, runWithPages, until } from './program.testing'
import { home } from './settings.testing'

const PIXEL =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='

test.skipIf(!display)("a file is found in the program's own dialog, as in those of the system", async () => {
  const folder = mkdtempSync(join(home, 'cases'))
  mkdirSync(join(folder, 'Smith'))
  for (let number = 1; number <= 300; number++) writeFileSync(join(folder, `Case ${number}.svg`), '<svg/>')
  copyFileSync(example('collision'), join(folder, 'Smith', 'Scene.svg'))
  symlinkSync(join(folder, 'Smith'), join(folder, 'Linked'))
  const { editor, findPage } = await runWithPages()
  await editor.getByText('Start a New Diagram').waitFor()

  /** Where the browser's own dialog would keep to itself where files lie, pages ask for this one. */
  const open = async (work: (chooser: Awaited<ReturnType<typeof findPage>>) => Promise<unknown>) => {
    const chosen = editor.evaluate(async () => {
      const answer = await fetch('/choice', { method: 'POST', body: '[".svg"]' })
      return (await answer.json())?.path as string
    })
    const chooser = await findPage('folderChooser')
    await chooser.locator('#folders li').first().waitFor()
    // Sooner nobody has seen it.
    await chooser.waitForTimeout(400)
    await work(chooser)
    await until(() => chooser.isClosed())
    return chosen
  }
  const press = (keys: string[]) => async (chooser: Awaited<ReturnType<typeof findPage>>) => {
    for (const key of keys) await chooser.keyboard.press(key).catch(() => {})
  }

  const scene = join(folder, 'Smith', 'Scene.svg')
  const pasted = await open(async (chooser) => {
    await chooser.getByLabel('File name').fill(`"${scene}"`)
    await press(['Enter'])(chooser)
  })
  expect(pasted).toBe(scene)

  const clicked = await open(async (chooser) => {
    await chooser.getByRole('button', { name: 'Up' }).click()
    await chooser.getByRole('button', { name: 'Linked' }).click()
    await chooser
      .getByRole('button', { name: 'Scene.svg' })
      .dblclick()
      .catch(() => {})
  })
  expect(clicked).toBe(join(folder, 'Linked', 'Scene.svg'))

  const typed = await open(async (chooser) => {
    await chooser.getByLabel('Folder', { exact: true }).fill(join(folder, 'Case 12.svg'))
    await press(['Enter'])(chooser)
    await chooser.getByRole('button', { name: 'Case 299.svg' }).waitFor({ state: 'attached' })
    await chooser.getByLabel('File name').fill('299')
    await press(['ArrowDown', 'Enter'])(chooser)
  })
  expect(typed).toBe(join(folder, 'Case 299.svg'))
})

test.skipIf(!display || !isServed)(
  'whoever closes a dialog before it shows anything goes on at once',
  async () => {
    const { program, context, editor } = await runWithPages()
    await drawStreet(editor)
    const isWaiting = new Promise<Page>((resolve) => {
      context.route('**/folderChooser*.js', (route) => resolve(route.request().frame().page()))
    })
    await editor.getByRole('button', { name: 'Save', exact: true }).click()
    await (await isWaiting).close()
    await until(() => editor.evaluate(() => dispatchEvent(new Event('touchend', { cancelable: true }))))
    expect(program.log).not.toContain('could not be written')
  },
)

test.skipIf(!display)('a name counts that is typed the moment the dialog is seen', async () => {
  const { editor, findPage } = await runWithPages()
  await drawStreet(editor)
  await editor.getByRole('button', { name: 'Save', exact: true }).click()
  const chooser = await findPage('folderChooser')
  const name = chooser.getByLabel('File name')
  await until(() => name.inputValue())
  // The test itself may be slow.
  await name.evaluate((field) => {
    const key = new KeyboardEvent('keydown', { key: 'S', bubbles: true })
    field.dispatchEvent(Object.defineProperty(key, 'timeStamp', { value: 1 }))
  })
  const path = join(mkdtempSync(join(home, 'seen')), 'Smith.svg')
  await name.fill(path)
  await name.press('Enter').catch(() => {})
  await until(() => existsSync(path))
})

test.runIf(display && isServed)(
  'a photograph comes to where it was asked for, and leaves the tool that was chosen meanwhile',
  async () => {
    const { editor, openFile } = await runWithPages()
    await drawStreet(editor)
    const isStreetSelected = () => editor.locator('#kvr-handles > *').count()
    expect(await isStreetSelected()).toBeGreaterThan(0)
    // Like a share that is slow to answer.
    const photograph = join(home, 'slow.png')
    execFileSync('mkfifo', [photograph])
    await openFile(photograph, 'imageImport')
    await until(async () => !(await isStreetSelected()))
    await editor.evaluate(() => {
      const { diagramManager, transactor } = Reflect.get(globalThis, 'kavri')
      transactor.changeLayer('symbols')
      diagramManager.host.executeCommand('draw_rect')
    })
    await writeFile(photograph, Buffer.from(PIXEL, 'base64'))
    await editor.locator('#kvr-layer-base image').waitFor({ state: 'attached' })
    await returnTo(editor)
    await editor.mouse.move(200, 500)
    await editor.mouse.down()
    await editor.mouse.move(300, 600, { steps: 3 })
    await editor.mouse.up()
    await editor.locator('#kvr-layer-symbols rect').first().waitFor({ state: 'attached' })
  },
)
