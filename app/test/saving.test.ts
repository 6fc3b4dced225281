import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import type { Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { diagramOf, display, returnTo, runWithPages, until } from './program.testing'
import { home } from './settings.testing'

/** Each order takes seconds: all of them are for those who change how files are saved. */
const EVERY_ORDER = import.meta.env['VITE_EVERY_ORDER'] !== undefined

/** The engine's global, in the page. */
declare const kavri: {
  diagramManager: {
    fileRecord: { seen?: boolean }
    host: { executeCommand(name: string): void }
    viewport: Element
  }
  transactor: {
    addTextBoxWithPastedText(text: string, place: number): void
    templateSelect(text: string): void
    getEnableUndo(): boolean
    getEnableRedo(): boolean
  }
}

/** Each file has its text, and in it the case that it belongs to. */
function readFiles(root: string): Map<string, string> {
  const paths = readdirSync(root, { recursive: true, encoding: 'utf8' }).filter((path) => path.includes('.'))
  return new Map(paths.map((path) => [join(root, path), readFileSync(join(root, path), 'utf8')]))
}

const caseIn = (text: string) => /Case\d+/.exec(text)?.[0]

/** Works as the program's user does, who answers no question about a file by habit. */
class User {
  private readonly root = mkdtempSync(join(home, 'all collisions that were investigated '))
  /** Where the cases lie that have been saved. */
  private readonly files = new Map<string, string>()
  private count = 0

  constructor(
    private readonly editor: Page,
    private readonly findPage: (name: string) => Promise<Page>,
    private readonly openFile: (path: string) => Promise<void>,
    private readonly answer: (name: string) => Promise<void>,
    private readonly pages: () => Page[],
  ) {}

  async begin(...path: string[]): Promise<void> {
    mkdirSync(dirname(join(this.root, ...path)), { recursive: true })
    await this.erase()
    await this.save(join(this.root, ...path))
  }

  draw(text: string): Promise<void> {
    return this.editor.evaluate((mark) => kavri.transactor.addTextBoxWithPastedText(mark, 1), text)
  }

  async erase(): Promise<void> {
    await this.editor.evaluate(() => kavri.diagramManager.host.executeCommand('eraseAndStartOver'))
    await this.draw(`Case${++this.count}`)
  }

  async template(): Promise<void> {
    await this.editor.evaluate((text) => kavri.transactor.templateSelect(text), diagramOf(''))
    await this.draw(`Case${++this.count}`)
  }

  async load(...path: string[]): Promise<void> {
    await this.editor.evaluate(() => void (kavri.diagramManager.fileRecord.seen = true))
    await this.openFile(join(this.root, ...path))
    const isLoaded = () => this.editor.evaluate(() => !kavri.diagramManager.fileRecord.seen)
    if ((await this.next(isLoaded)) === 'question') await this.answer("Don't Save")
    await until(isLoaded)
  }

  /** Goes back, or on, to another case when there is one. */
  async turn(command: 'undo' | 'redo'): Promise<void> {
    await this.editor.evaluate((name) => {
      const read = () => /Case\d+/.exec(kavri.diagramManager.viewport.textContent!)?.[0]
      const canGo = () => kavri.transactor[name === 'undo' ? 'getEnableUndo' : 'getEnableRedo']()
      const before = read()
      while (canGo() && (read() === before || read() === undefined))
        kavri.diagramManager.host.executeCommand(name)
    }, command)
    if (!(await this.openCase())) await this.erase()
  }

  openCase = async () =>
    caseIn((await this.editor.evaluate(() => kavri.diagramManager.viewport.textContent)) ?? '')

  /** Presses Save and Enter, and looks at all files. A new case gets a name of its own. */
  async save(newPath?: string): Promise<void> {
    await this.draw(`Change${++this.count}`)
    await this.editor.getByRole('button', { name: 'Save', exact: true }).click()
    await this.confirm(newPath)
  }

  async confirm(newPath = join(this.root, 'Smith', `new ${++this.count}.svg`)): Promise<void> {
    const current = (await this.openCase())!
    const before = readFiles(this.root)
    const own = this.files.get(current)
    const chooser = await this.findChooser()
    const name = chooser.getByLabel('File name')
    const folder = await until(() => chooser.getByLabel('Folder', { exact: true }).inputValue())
    const offered = join(folder, await name.inputValue())
    // The case's folder comes last, and has to be seen.
    const hidden = (field: Element) => field.scrollWidth - field.clientWidth - field.scrollLeft
    expect(await chooser.getByLabel('Folder', { exact: true }).evaluate(hidden)).toBeLessThan(2)
    // Sooner nobody has read what is offered.
    await chooser.waitForTimeout(400)
    const press = async () => {
      await name.press('Enter').catch(() => {})
      return this.next(() => chooser.isClosed())
    }
    if (own) expect([current, offered]).toEqual([current, own])
    else {
      expect(offered).toMatch(/\/diagram\.svg$/)
      if (existsSync(offered)) {
        expect(await press()).toBe('question')
        const question = await this.findPage('messageBox')
        const detail = await until(() => question.locator('#detail').textContent())
        expect(detail).toContain(folder)
        await this.answer('Cancel')
        await returnTo(chooser)
      }
      await name.fill(newPath)
    }
    expect(await press()).toBe('done')
    const path = own ?? newPath
    this.files.set(current, path)
    const after = readFiles(this.root)
    expect(after.get(path)).not.toBe(before.get(path))
    expect(caseIn(after.get(path)!)).toBe(current)
    for (const files of [before, after]) files.delete(path)
    expect(after).toEqual(before)
  }

  /** A pipe that nobody reads lets one wait for ever, as a share does that has gone. */
  async giveUpHangingPlace(): Promise<void> {
    const pipe = join(this.root, 'pipe.svg')
    execFileSync('mkfifo', [pipe])
    await this.editor.getByRole('button', { name: 'Save', exact: true }).click()
    const chooser = await this.findChooser()
    const name = chooser.getByLabel('File name')
    const offered = await name.inputValue()
    await name.fill(pipe)
    await name.press('Enter')
    await this.answer('Replace')
    await chooser.getByText(`${this.root}/\u2069" does not answer yet`).waitFor()
    await name.fill(offered)
    rmSync(pipe)
    await this.confirm()
  }

  /** As where a share is no longer mounted: its folder is there, and empty. */
  async saveWhereFileHasGone(): Promise<void> {
    const path = this.files.get((await this.openCase())!)!
    rmSync(path)
    await this.editor.getByRole('button', { name: 'Save', exact: true }).click()
    const chooser = await this.findChooser()
    const name = chooser.getByLabel('File name')
    await name.focus()
    await chooser.keyboard.down('Enter')
    await chooser.getByText('no longer there').waitFor()
    await chooser.keyboard.down('Enter')
    await chooser.keyboard.up('Enter')
    await name.fill(basename(path))
    expect(existsSync(path)).toBe(false)
    await this.confirm()
  }

  /** Folder and button follow each other sooner than the disk shows the folder. */
  async saveInHaste(...names: string[]): Promise<void> {
    const current = (await this.openCase())!
    const folder = dirname(this.files.get(current)!)
    for (const newFolder of names) {
      await this.editor.getByRole('button', { name: 'Save', exact: true }).click()
      const chooser = await this.findChooser()
      await chooser.getByLabel('File name').fill('hasty.svg')
      if (newFolder) {
        await chooser.getByRole('button', { name: 'New Folder' }).click()
        await chooser.getByRole('textbox', { name: 'New Folder' }).fill(newFolder)
      }
      const expected = join(folder, newFolder, 'hasty.svg')
      expect(existsSync(expected)).toBe(false)
      await chooser
        .evaluate(
          (button) => {
            document.getElementById(button)!.click()
            setTimeout(() => document.getElementById('choose')!.click())
          },
          newFolder ? 'new' : 'up',
        )
        .catch(() => {})
      await until(() => chooser.isClosed())
      expect(caseIn(readFileSync(expected, 'utf8'))).toBe(current)
      this.files.set(current, expected)
    }
  }

  /** What is typed before the dialog is there is lost, and only the Enter reaches it. */
  async typeTooSoon(): Promise<void> {
    const path = this.files.get((await this.openCase())!)!
    const before = readFileSync(path, 'utf8')
    await this.draw('For another file')
    await this.editor.getByRole('button', { name: 'Save', exact: true }).click()
    await this.findPage('folderChooser')
    await this.editor.keyboard.type('Smith')
    const chooser = await this.findChooser()
    await chooser.getByLabel('File name').press('Enter')
    await this.answer('Cancel')
    expect(readFileSync(path, 'utf8')).toBe(before)
    await chooser.getByRole('button', { name: 'Cancel' }).click()
    await until(() => chooser.isClosed())
  }

  /** Delete is meant for the name that the dialog will offer, not for the selected text. */
  async exportInHaste(): Promise<void> {
    await this.draw('Selected')
    await this.editor.evaluate(() => kavri.diagramManager.host.executeCommand('exportImage'))
    await this.editor.getByRole('button', { name: 'OK', exact: true }).click()
    await this.editor.keyboard.press('Delete')
    const chooser = await this.findChooser()
    expect(await this.editor.evaluate(() => kavri.diagramManager.viewport.textContent)).toContain('Selected')
    await chooser.getByRole('button', { name: 'Cancel' }).click()
    await until(() => chooser.isClosed())
  }

  /** While another folder is being typed, the list still shows the former one. */
  async chooseListedFile(): Promise<void> {
    const path = this.files.get((await this.openCase())!)!
    await this.editor.getByRole('button', { name: 'Save', exact: true }).click()
    const chooser = await this.findChooser()
    const item = chooser.getByRole('button', { name: basename(path) })
    await item.waitFor()
    const folder = chooser.getByLabel('Folder', { exact: true })
    await folder.fill(this.root)
    await item.click()
    expect(await folder.inputValue()).toBe(dirname(path))
    await chooser.getByRole('button', { name: 'Cancel' }).click()
    await until(() => chooser.isClosed())
  }

  /** Once a drive that slept shows its folders, nothing says that it doesn't answer. */
  async wakeDrive(): Promise<void> {
    await this.editor.getByRole('button', { name: 'Save', exact: true }).click()
    const chooser = await this.findChooser()
    const problem = chooser.getByRole('alert')
    await chooser.locator('#folders li').first().waitFor()
    const sleep = async (route: Route) => {
      await problem.getByText('does not answer yet').waitFor()
      await route.continue()
    }
    await chooser.route('**/async-function', sleep, { times: 1 })
    await chooser.getByRole('button', { name: 'Up' }).click()
    await chooser.getByRole('button', { name: 'Smith' }).waitFor()
    expect(await problem.isVisible()).toBe(false)
    await chooser.getByRole('button', { name: 'Cancel' }).click()
    await until(() => chooser.isClosed())
  }

  /** As where a stick was pulled out: the folders above have gone as well. */
  async leaveMissingFolder(): Promise<void> {
    await this.begin('Stick', 'Case', 'a.svg')
    renameSync(join(this.root, 'Stick'), join(this.root, 'away'))
    await this.editor.getByRole('button', { name: 'Save', exact: true }).click()
    const chooser = await this.findChooser()
    await chooser.getByText('There is no folder').waitFor()
    await chooser.getByRole('button', { name: 'Up' }).click()
    await chooser.getByRole('button', { name: 'away' }).waitFor()
    await chooser.getByRole('button', { name: 'Cancel' }).click()
    await until(() => chooser.isClosed())
    renameSync(join(this.root, 'away'), join(this.root, 'Stick'))
  }

  /** In other dialogs a single click opens nothing. */
  async doubleClick(folder: string): Promise<void> {
    await this.editor.getByRole('button', { name: 'Save', exact: true }).click()
    const chooser = await this.findChooser()
    const name = chooser.getByLabel('File name')
    const item = chooser.getByRole('button', { name: folder })
    await item.hover()
    await name.fill('new.svg')
    for (const clickCount of [1, 2]) {
      await chooser.mouse.down({ clickCount })
      await chooser.mouse.up({ clickCount })
      await item.waitFor({ state: 'hidden' })
    }
    expect(await name.inputValue()).toBe('new.svg')
    await chooser.getByRole('button', { name: 'Cancel' }).click()
    await until(() => chooser.isClosed())
  }

  private async findChooser(): Promise<Page> {
    const chooser = await this.findPage('folderChooser')
    // Sooner it takes no keys.
    await until(() => chooser.getByLabel('File name').inputValue())
    return chooser
  }

  private async next(isDone: () => boolean | Promise<boolean>): Promise<'question' | 'done'> {
    return until(async () => {
      if (this.pages().some((page) => page.url().includes('messageBox'))) return 'question'
      return (await isDone()) && 'done'
    }) as Promise<'question' | 'done'>
  }
}

test.skipIf(!display)(
  'each case is saved in its own file, in whatever order one works',
  async () => {
    const { program, editor, context, findPage, openFile, answer } = await runWithPages()
    await editor.getByText('Start a New Diagram').waitFor()
    const user = new User(editor, findPage, openFile, answer, () => context.pages())
    for (const path of ['Jones/diagram.svg', 'Smith/diagram.svg', 'Smith/Lee.SVG']) await user.begin(path)
    const ways = [
      () => user.load('Jones/diagram.svg'),
      () => user.load('Smith/diagram.svg'),
      () => user.load('Smith/Lee.SVG'),
      () => user.erase(),
      () => user.template(),
      () => user.turn('undo'),
      () => user.turn('redo'),
    ]
    const [undo, redo] = [5, 6]
    const isTried = (first: number, second: number) =>
      EVERY_ORDER || second === undo || (first === undo && second === redo)
    for (const [first, go] of ways.entries())
      for (const [second, goOn] of ways.entries()) {
        if (!isTried(first, second)) continue
        await go()
        await goOn()
        await user.save()
      }
    await user.load('Jones/diagram.svg')
    await user.draw('Change')
    await user.giveUpHangingPlace()
    await user.saveWhereFileHasGone()
    await user.saveInHaste('Lee', '')
    await user.typeTooSoon()
    await user.exportInHaste()
    await user.chooseListedFile()
    await user.wakeDrive()
    await user.doubleClick('Lee')
    await user.leaveMissingFolder()
    await user.draw('The last change')
    program.child.kill('SIGTERM')
    await answer('Save')
    await user.confirm()
    expect(await program.code).toBe(0)
  },
  EVERY_ORDER ? 3_600_000 : 600_000,
)
