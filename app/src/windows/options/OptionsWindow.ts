/*
 * Runs the options dialog: reads the stored settings, keeps an edited copy beside them and redraws
 * the whole window with lit-html after an edit. Panes get the window itself as their context; they
 * read `options` and report edits through `update` or `updateUserSettings`, which replace the copy
 * and call `refresh`. Switching pane and OK go through `run`, which drops a second command while
 * the first is under way. Both check the copy before they act; OK then writes it, announces the
 * result and closes the window.
 */
import { html, nothing, render } from 'lit-html'
import { keyed } from 'lit-html/directives/keyed.js'
import { i18n } from '../../utility/i18n'
import {
  type Problem,
  validateExportMargin,
  validateMaps,
  validateMeasurementConstraints,
  validateTemplateLocation,
} from './checks'
import {
  editorOptionsPane,
  exportOptionsPane,
  localeOptionsPane,
  printOptionsPane,
  streetOptionsPane,
} from './drawingPanes'
import { type Options, readOptions, type UserSettings, writeOptions } from './options'
import type { OptionsShell, PaneContext } from './pane'
import { autoDrawOptionsPane, mapOptionsPane } from './servicePanes'
import { completeSymbolCollections, symbolCollectionPane, symbolRegionPane } from './symbolPanes'
import { templateOptionsPane } from './templatePane'

/** The side bar, from top to bottom. */
const ENTRIES = {
  editor: { label: () => i18n('Editor'), pane: editorOptionsPane },
  street: { label: () => i18n('Street'), pane: streetOptionsPane },
  autoDraw: { label: () => i18n('Auto Draw'), pane: autoDrawOptionsPane },
  export: { label: () => i18n('Export'), pane: exportOptionsPane },
  print: { label: () => i18n('Print'), pane: printOptionsPane },
  template: { label: () => i18n('Template'), pane: templateOptionsPane },
  map: { label: () => i18n('Map'), pane: mapOptionsPane },
  collection: { label: () => i18n('Symbol Collection'), pane: symbolCollectionPane },
  region: { label: () => i18n('Symbol Region'), pane: symbolRegionPane },
  locale: { label: () => i18n('Locale'), pane: localeOptionsPane },
}

type Entry = keyof typeof ENTRIES

/** Edits working copies of the settings. OK stores them and tells every window; Cancel drops them. */
export class OptionsWindow implements PaneContext {
  options: Options
  private readonly opened: Options
  private shown: Entry = 'editor'
  /**
   * Once an edit has asked for a restart this stays true, even when a later edit puts the old
   * value back.
   */
  private restartWarn = false
  /** The disk is being asked, or a message is waiting to be read. */
  private isBusy = false

  constructor(
    private readonly container: HTMLElement,
    readonly shell: OptionsShell,
  ) {
    this.opened = readOptions(shell.stores)
    // A deep copy, so that an edit inside a nested object can't reach `opened`, which
    // `writeOptions` is given beside the copy.
    this.options = structuredClone(this.opened)
    container.addEventListener('keydown', (event) => this.onKey(event))
    this.refresh()
    // Keys go to it at once, and after a click beside the controls.
    container.tabIndex = -1
    container.focus()
  }

  /** Enter presses OK, unless it presses the button that has the focus. */
  private onKey({ key, target, defaultPrevented }: KeyboardEvent): void {
    // A control that has dealt with Enter itself can call `preventDefault` to keep it from
    // pressing OK.
    if (key !== 'Enter' || defaultPrevented || !(target instanceof HTMLElement)) return
    // Buttons and links turn Enter into a click of their own, and a textarea into a line break.
    // Without this line, Enter on Cancel would start OK as well.
    if (target.closest('button, a, textarea')) return
    // A field hands over its text when it is left.
    this.container.focus()
    // This comes after the focus has moved, because `onOkClick` starts at once and reads `options`
    // before its first await.
    void this.run(() => this.onOkClick())
  }

  /**
   * Merges the top level only: a nested object in `change` replaces the old one whole. Each call
   * makes a new `options` object, so whoever holds the earlier one reads old values.
   */
  update(change: Partial<Options>, needsRestart = false): void {
    this.options = { ...this.options, ...change }
    this.restartWarn ||= needsRestart
    this.refresh()
  }

  /**
   * Merges one level deeper than `update`, but no further: `exportOptions` has to be passed
   * complete.
   */
  updateUserSettings(change: UserSettings): void {
    this.update({ userSettings: { ...this.options.userSettings, ...change } })
  }

  private async check(): Promise<Problem[]> {
    const folder = await validateTemplateLocation(this.options, this.shell.isFolder)
    return [...validateMeasurementConstraints(this.options), ...folder]
  }

  private async onNavClick(entry: Entry): Promise<void> {
    const problems = await this.check()
    // With the template folder gone and the editor pane shown, a click on Street is refused but
    // one on Template gets through. From then on the template pane can't be left until the path is
    // mended.
    const isIn = (pane: Entry) => problems.some((problem) => problem.pane === pane)
    // What was wrong from the start, such as a folder that is gone, can only be mended in its own pane.
    if (problems.length > 0 && (isIn(this.shown) || !isIn(entry))) return this.showErrorDialog(problems)
    this.shown = entry
    this.refresh()
    if (entry === 'collection') completeSymbolCollections(this)
  }

  private async onOkClick(): Promise<void> {
    const { shell } = this
    const problems = [
      ...validateMaps(this.options),
      ...(await this.check()),
      ...validateExportMargin(this.options),
    ]
    if (problems.length > 0) return this.showErrorDialog(problems)
    // Writing comes before the restart message and the announcement. If it throws, both are
    // skipped, `run` shows the reason, and the window stays open.
    const { gisConfiguration, userSettings, autoDraw } = writeOptions(this.options, this.opened, shell.stores)
    if (this.restartWarn)
      await shell.showMessageBox({
        type: 'info',
        buttons: [i18n('OK')],
        title: i18n('Restart Required'),
        message: i18n('Restart required'),
        detail: i18n(
          'To apply your changes, the application needs to be restarted. Please restart all instances of the application.',
        ),
      })
    await shell.announce({ gisConfiguration, userSettings, autoDrawConfiguration: autoDraw })
    shell.close()
  }

  /**
   * One problem is shown as it is. Several are numbered from 1 in the order of the list, with a
   * blank line between them.
   */
  private showErrorDialog(problems: Problem[]): Promise<void> {
    if (problems.length === 1)
      return this.warn(i18n('The following error needs to be resolved:'), problems[0].message)
    const list = problems.map(({ message }, index) => `${index + 1}) ${message}\n`)
    return this.warn(i18n('The following errors need to be resolved:'), list.join('\n'))
  }

  private async warn(message: string, detail: string): Promise<void> {
    const title = i18n('Lintrova Draw NET - Warning')
    await this.shell.showMessageBox({ type: 'warning', buttons: [i18n('OK')], title, message, detail })
  }

  /** One command at a time. What fails is the writing of a file: the window stays, with its edits. */
  private async run(command: () => Promise<void>): Promise<void> {
    // A command that arrives while another is running is dropped, not queued. The flag is set
    // before the first await, so a double click on OK saves once.
    if (this.isBusy) return
    this.isBusy = true
    try {
      await command()
    } catch (error) {
      // Where the error wraps another one in `cause`, the inner message is shown; otherwise the
      // error's own.
      const { cause = error } = error as Error
      const advice = i18n(
        'Make room on the disk, or ask your administrator whether you may write to this folder. Then press OK again.',
      )
      await this.warn(i18n('The options have not been saved.'), `${(cause as Error).message}\n\n${advice}`)
    } finally {
      this.isBusy = false
    }
  }

  private refresh(): void {
    const { shown } = this
    const entries = (Object.keys(ENTRIES) as Entry[]).filter(
      (entry) => entry !== 'map' || this.options.gisConfiguration,
    )
    const link = (entry: Entry) =>
      html`<button
        type="button"
        data-picture=${entry}
        aria-current=${entry === shown}
        @click=${() => this.run(() => this.onNavClick(entry))}
      >${ENTRIES[entry].label()}</button>`
    const { title, description, form } = ENTRIES[shown].pane(this)
    const card = html`<main>
      <h1 data-picture=${shown}>${title}</h1>
      ${description ? html`<p>${description}</p>` : nothing} ${form}
    </main>`
    // Keying the card by pane gives each pane fresh elements, though all share one template. A
    // redraw of the same pane keeps its elements, and with them the focus.
    render(
      html`<nav>${entries.map(link)}</nav>
        ${keyed(shown, card)}
        <footer class="buttons">
          <button type="button" class="default" @click=${() => this.run(() => this.onOkClick())}>${i18n('OK')}</button>
          <button type="button" @click=${() => this.shell.close()}>${i18n('Cancel')}</button>
        </footer>`,
      this.container,
    )
  }
}
