/*
 * Draws the template window into its container and keeps the state that its rows share: the
 * groups, the chosen group and search, the list and the row in edit. A load runs from
 * refreshGroups, which settles the chosen group, to loadTemplates, which asks the store and turns
 * the records into rows. The rows report back through the RowList methods. While a row is in edit
 * or the editor is open, a reload is just noted in isStale and made up for afterwards.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { repeat } from 'lit-html/directives/repeat.js'
import { i18n } from '../../utility/i18n'
import { EditorDialog, type TemplateEditor } from './EditorDialog'
import { deleteTemplate, findTemplates, getGroups, TemplateOvertaken } from './store'
import { groupLabel, type OpenTemplate, type RowList, TemplateRow } from './TemplateRow'

const TYPING_PAUSE_MS = 1000

/** The template management window: the templates of a group or a search, each as a form. */
export class TemplateManagerRoot implements RowList {
  /** The default group first; empty until the store has answered. */
  groups: string[] = []
  /**
   * Set from a row's first change, or at once for a new row, until endTemplateEdit; the other
   * rows' forms are disabled meanwhile.
   */
  edited: TemplateRow | undefined
  /** Nothing stands for all groups. */
  private group: string | undefined
  private search = ''
  /**
   * What has been typed so far. It becomes the search in applySearch, so a reload during the
   * typing still uses the old text.
   */
  private nextSearch = ''
  private typing: ReturnType<typeof setTimeout> | undefined
  /** Nothing while they are loaded, or when that has failed. */
  private rows: TemplateRow[] | undefined
  private isLoading = true
  /** The list is to be loaded again as soon as that takes no work from the user. */
  private isStale = false
  /** Count the requests: only the last of each kind is heard. */
  private readonly asked = { groups: 0, templates: 0 }
  private error: { message: string; details: string; isUnfolded: boolean } | undefined
  private doomed: TemplateRow | undefined
  /** Whose diagram is in the editor. */
  private drawn: TemplateRow | undefined
  /** Of the templates' forms. */
  private changes = 0
  private readonly editorDialog: EditorDialog
  private readonly loaded: Promise<void>
  private readonly rowOf = new WeakMap<Element, TemplateRow>()
  /**
   * Tells rows when they come within 200px of view or leave it, so that they load or drop their
   * pictures. makeRow enters a row in rowOf before observing it, which is why the lookup can't
   * miss.
   */
  private readonly watcher = new IntersectionObserver(
    (changes) => {
      for (const { target, isIntersecting } of changes) this.rowOf.get(target)!.setOnScreen(isIntersecting)
    },
    { scrollMargin: '200px' } as IntersectionObserverInit,
  )

  constructor(
    private readonly container: HTMLElement,
    createEditor: (elementId: string) => TemplateEditor,
  ) {
    this.editorDialog = new EditorDialog(createEditor)
    this.refresh()
    this.loaded = this.refreshGroups()
  }

  /** Closing the window would lose something. */
  get hasUnsavedChanges(): boolean {
    return this.edited !== undefined || this.editorDialog.hasChanges
  }

  /** Changes with what would be lost. */
  get revision(): string {
    return `${this.changes} ${this.editorDialog.revision} ${this.isIncomplete()}`
  }

  /** Something that its user has begun isn't in the template yet. */
  isIncomplete(isLeaving?: boolean): boolean {
    return this.editorDialog.isIncomplete(isLeaving)
  }

  /**
   * The template that is being edited.
   * @param isLeaving its user leaves what is still being drawn, instead of going on with it
   */
  look(isLeaving?: boolean): OpenTemplate | undefined {
    // The editor comes first: its row may have no change of its own yet, so edited can be nothing
    // while a drawing is under way.
    const drawn = this.editorDialog.look(isLeaving)
    return (drawn ? this.drawn : this.edited)?.look(drawn)
  }

  /** Shows a template as it was left, with what was drawn, and lets its user go on. */
  async goOn(template: OpenTemplate): Promise<void> {
    // Without this wait the first load would replace the row that is put in here.
    await this.loaded
    const { templateId } = template.record
    const row = this.makeRow(template.saved)
    // The row takes the place of the listed one with its id. A template without an id, such as one
    // that has become new, replaces nothing, and the stored one stays listed beside it.
    const others = this.rows?.filter(({ record }) => !templateId || record.templateId !== templateId)
    this.rows = [row, ...(others ?? [])]
    row.goOn(template)
  }

  beginTemplateEdit(row: TemplateRow): void {
    this.changes++
    // A further change redraws just its row; a first one redraws the whole list, as it disables
    // the others.
    if (this.edited === row) row.refresh()
    else this.setEdited(row)
  }

  async endTemplateEdit(savedGroup?: string): Promise<void> {
    // Comes first because loadTemplates puts itself off for as long as a row is in edit.
    this.setEdited(undefined)
    await this.refreshGroups(savedGroup)
  }

  removeRow(row: TemplateRow): Promise<void> {
    this.rows = this.rows?.filter((each) => each !== row)
    this.watcher.unobserve(row.domNode)
    if (this.edited === row) return this.endTemplateEdit()
    this.refresh()
    return this.refreshGroups()
  }

  reloadLater(): void {
    this.isStale = true
  }

  askToDelete(row: TemplateRow): void {
    this.doomed = row
    // Puts the name into the dialog before it opens.
    this.refresh()
    this.container.querySelector('dialog')!.showModal()
  }

  /**
   * Does nothing if the editor is open already, the row has left the list, or another row is in
   * edit.
   */
  openEditor(row: TemplateRow, diagram: string): void {
    // The diagram took its time to arrive.
    if (this.editorDialog.isOpen || !this.rows?.includes(row) || (this.edited ?? row) !== row) return
    this.hideError()
    this.drawn = row
    this.editorDialog.open(diagram, {
      onUpdate: (text, location) => {
        this.hideError()
        row.setDiagram(text, location)
      },
      onError: (message, error) => this.showError(message, error),
      onClose: () => {
        // Takes `inert` off the list first, since nothing inside an inert element can take the
        // focus.
        this.refresh()
        row.domNode.querySelector<HTMLElement>('.thumbnail')?.focus()
        if (this.isStale) void this.loadTemplates()
      },
    })
    this.refresh()
  }

  showError(message: string, error: unknown): void {
    const details = (error as Partial<Error> | undefined)?.message || i18n('No further details')
    this.error = { message, details, isUnfolded: false }
    this.refresh()
  }

  hideError(): void {
    this.error = undefined
    this.refresh()
  }

  private setEdited(row: TemplateRow | undefined): void {
    this.changes++
    this.edited = row
    for (const each of this.rows ?? []) each.refresh()
    this.refresh()
  }

  /** @param toSelect is selected if it is new */
  private async refreshGroups(toSelect?: string): Promise<void> {
    // An answer is dropped if a later request has raised the count meanwhile; that request does
    // the rest.
    const number = ++this.asked.groups
    this.hideError()
    try {
      const groups = ['', ...(await getGroups()).filter(Boolean)]
      if (number !== this.asked.groups) return
      // Must run before this.groups is replaced, as it compares old with new: a template saved in
      // Ramps, unknown until now, makes Ramps the chosen group, while one saved in a known group
      // leaves the choice alone.
      if (toSelect !== undefined && groups.includes(toSelect) && !this.groups.includes(toSelect))
        this.group = toSelect
      else if (this.group !== undefined && !groups.includes(this.group)) this.group = undefined
      // At the start the list is empty and the answer has at least the default group, so this also
      // sets off the first load.
      this.isStale ||= JSON.stringify(groups) !== JSON.stringify(this.groups)
      this.groups = groups
    } catch (error) {
      this.isLoading = false
      this.showError(i18n('Unable to retrieve template groups.'), error)
      return
    }
    if (this.isStale) await this.loadTemplates()
  }

  private async loadTemplates(): Promise<void> {
    // Clears the mark if the load can go ahead, or sets it so that the end of the edit or the
    // closing of the editor tries again.
    this.isStale = this.edited !== undefined || this.editorDialog.isOpen
    if (this.isStale) return
    const number = ++this.asked.templates
    this.watcher.disconnect()
    this.rows = undefined
    this.isLoading = true
    this.hideError()
    try {
      const records = await findTemplates(this.group, this.search)
      if (number !== this.asked.templates) return
      this.rows = records.map((record) => this.makeRow(record))
    } catch (error) {
      if (number !== this.asked.templates) return
      this.showError(i18n('Unable to retrieve templates.'), error)
    }
    this.isLoading = false
    this.refresh()
  }

  private makeRow(record: TemplateRow['record']): TemplateRow {
    const row = new TemplateRow(record, this)
    this.rowOf.set(row.domNode, row)
    this.watcher.observe(row.domNode)
    return row
  }

  private onTyping(text: string): void {
    this.nextSearch = text
    clearTimeout(this.typing)
    this.typing = setTimeout(() => this.applySearch(), TYPING_PAUSE_MS)
  }

  /**
   * Runs when the typing pauses or the form is submitted. Clearing the timer keeps a submit from
   * being followed by a second search, and the mark makes refreshGroups load the list even if the
   * groups are the same.
   */
  private applySearch(): Promise<void> {
    clearTimeout(this.typing)
    this.search = this.nextSearch
    this.isStale = true
    return this.refreshGroups()
  }

  private onCreateNew(): void {
    const row = this.makeRow({ groupName: this.group || undefined })
    this.rows = [row, ...this.rows!]
    // Renders the row into the document, without which there would be no input to focus and
    // nothing to scroll to.
    this.setEdited(row)
    row.domNode.scrollIntoView({ block: 'end' })
    row.domNode.querySelector('input')!.focus()
  }

  private async onDelete(row: TemplateRow): Promise<void> {
    this.hideError()
    try {
      await deleteTemplate(row.seen)
    } catch (error) {
      // Loads before the error is shown, because loadTemplates hides the banner.
      if (error instanceof TemplateOvertaken) await this.loadTemplates()
      this.showError(i18n('Unable to delete template.'), error)
      return
    }
    await this.removeRow(row)
  }

  /**
   * The rows are keyed by themselves and bring their own nodes, so a render moves nodes instead of
   * rebuilding them. The banner is outside the inert parts and can be closed while the editor is
   * open.
   */
  private refresh(): void {
    const { rows, editorDialog } = this
    const none = html`<p class="none">${i18n('There are no templates that match your query.')}</p>`
    render(
      html`<div class="shell" ?inert=${editorDialog.isOpen}>${this.groups.length > 0 ? this.header() : nothing}</div>
        <div class="shell">${this.banner()}</div>
        <div class="shell scrolling ${this.isLoading ? 'loading' : ''}" ?inert=${editorDialog.isOpen}>
          <ul>${repeat(
            rows ?? [],
            (row) => row,
            (row) => row.domNode,
          )}</ul>
          ${rows?.length === 0 ? none : nothing} ${this.deleteDialog()}
        </div>
        ${editorDialog.domNode}`,
      this.container,
    )
  }

  private header(): TemplateResult {
    const choices = [undefined, ...this.groups]
    const choose = ({ target }: Event) => {
      // An option carries no value, so its position decides: 0 gives nothing for all groups, 1 the
      // empty name of the default group.
      this.group = choices[(target as HTMLSelectElement).selectedIndex]
      return this.loadTemplates()
    }
    const option = (group: string | undefined) =>
      html`<option .selected=${live(group === this.group)}>
        ${group === undefined ? i18n('[All Groups]') : groupLabel(group)}
      </option>`
    const submit = (event: Event) => {
      event.preventDefault()
      return this.applySearch()
    }
    return html`<form @submit=${submit}>
      <fieldset class="header" ?disabled=${this.edited !== undefined}>
        <select id="group" aria-label=${i18n('Group')} @change=${choose}>${choices.map(option)}</select>
        <input
          id="search"
          autocomplete="off"
          placeholder=${i18n('Search for templates...')}
          @input=${({ target }: Event) => this.onTyping((target as HTMLInputElement).value)}
        />
        <button type="submit">${i18n('Refresh')}</button>
        <button type="button" class="default" ?disabled=${!this.rows} @click=${() => this.onCreateNew()}>
          ${i18n('Create New Template')}
        </button>
      </fieldset>
    </form>`
  }

  private banner() {
    const { error } = this
    if (!error) return nothing
    const toggle = () => {
      error.isUnfolded = !error.isUnfolded
      this.refresh()
    }
    return html`<div class="banner" role="alert">
      <b>${error.message}</b>
      <button type="button" class="link" @click=${toggle}>${error.isUnfolded ? 'Hide Details' : 'Show Details'}</button>
      <button type="button" class="cross" aria-label=${i18n('Close')} @click=${() => this.hideError()}>×</button>
      ${error.isUnfolded ? html`<pre dir="auto">${error.details}</pre>` : nothing}
    </div>`
  }

  private deleteDialog(): TemplateResult {
    // Nothing until askToDelete has set it, which it does before opening the dialog; the Delete
    // button relies on that.
    const row = this.doomed
    return html`<dialog aria-labelledby="confirm-delete">
      <form method="dialog">
        <h1 id="confirm-delete">${i18n('Confirm Delete')}</h1>
        <p>${i18n('Do you want to delete the template')} "<bdi>${row?.record.name}</bdi>"?</p>
        <div class="buttons">
          <button>Cancel</button>
          <button class="danger" @click=${() => this.onDelete(row!)}>Delete</button>
        </div>
        <button class="cross" aria-label=${i18n('Close')}>×</button>
      </form>
    </dialog>`
  }
}
