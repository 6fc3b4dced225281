import { html, nothing, render, type TemplateResult } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { parseSvg } from '../../../../src/kavri/utility/parseSvg'
import { thumbnailOf } from '../../../../src/kavri/utility/parseSvg/thumbnail'
import type { TemplateRecord, TemplateSummary } from '../../templates/templateRecord'
import { i18n } from '../../utility/i18n'
import { getDiagram, saveTemplate, TemplateOvertaken } from './store'

/** A new template has no id, and no group until one is chosen. */
export type RowRecord = Partial<TemplateSummary>

/** A template as its user has left it, with what he had read of it. */
export interface OpenTemplate {
  record: RowRecord
  saved: RowRecord
  opened: string
  drawn?: string
}

/** What a row needs of the list that it stands in. */
export interface RowList {
  readonly groups: readonly string[]
  /** The one row that is being edited. */
  readonly edited: TemplateRow | undefined
  beginTemplateEdit(row: TemplateRow): void
  /** @param savedGroup the group into which the row has been saved */
  endTemplateEdit(savedGroup?: string): Promise<void>
  removeRow(row: TemplateRow): Promise<void>
  /** Others have changed the templates: shows theirs once this user's edit has ended. */
  reloadLater(): void
  askToDelete(row: TemplateRow): void
  openEditor(row: TemplateRow, diagram: string): void
  showError(message: string, error: unknown): void
  hideError(): void
}

export const groupLabel = (name: string) => name || i18n('[Default]')

/** One template as a form, with the picture of its diagram. */
export class TemplateRow {
  readonly domNode = Object.assign(document.createElement('li'), { className: 'template' })
  record: RowRecord
  private saved: RowRecord
  /** The diagram as the editor gave it; it is in no file yet. */
  private drawn: string | undefined
  /** The stored diagram that is shown, or from which the drawing began. A colleague may have changed it since. */
  private opened = ''
  /** The address of the thumbnail; empty when the diagram can't be had. */
  private picture: string | undefined
  private isOnScreen = false
  private isSaving = false
  private readonly missing = new Set<'name' | 'diagram'>()

  constructor(
    { templateId, groupName, name, description, keywords, location }: RowRecord,
    private readonly list: RowList,
  ) {
    this.record = this.saved = { templateId, groupName, name, description, keywords, location }
  }

  /** What the user has read of the stored template. */
  get seen(): Partial<TemplateRecord> {
    return { ...this.saved, templateSvg: this.opened }
  }

  /** @param drawn what is in the editor */
  look(drawn?: { diagram: string; location: unknown }): OpenTemplate {
    const { record, saved, opened } = this
    return drawn
      ? { record: { ...record, location: drawn.location }, saved, opened, drawn: drawn.diagram }
      : { record, saved, opened, drawn: this.drawn }
  }

  goOn({ record, saved, opened, drawn }: OpenTemplate): void {
    Object.assign(this, { record, saved, opened })
    if (drawn === undefined) this.change({})
    else this.setDiagram(drawn, record.location)
  }

  private get isNew(): boolean {
    return !this.record.templateId
  }

  /** Only rows on the screen have their fields and their picture: a list may be a thousand rows long. */
  setOnScreen(isOnScreen: boolean): void {
    this.isOnScreen = isOnScreen
    if (this.drawn === undefined) this.picture = undefined
    if (isOnScreen) this.loadPicture()
    else if (this.list.edited !== this) this.opened = ''
    this.refresh()
  }

  /** Takes what was drawn in the editor. */
  setDiagram(text: string, location: unknown): void {
    this.drawn = text
    this.picture = pictureOf(text)
    this.missing.delete('diagram')
    this.change({ location })
  }

  private async loadPicture(): Promise<void> {
    if (this.isNew || this.drawn !== undefined) return
    const diagram = await this.getDiagram().catch(() => '')
    if (!this.isOnScreen || this.drawn !== undefined) return
    this.opened ||= diagram
    this.picture = pictureOf(this.opened)
    this.refresh()
  }

  private async getDiagram(): Promise<string> {
    return this.drawn ?? (this.isNew ? '' : getDiagram(this.record.templateId!))
  }

  private async openEditor(): Promise<void> {
    try {
      const diagram = await this.getDiagram()
      if (this.drawn === undefined) this.opened = diagram
      this.list.openEditor(this, diagram)
    } catch (error) {
      this.list.showError(i18n('Diagram load failed.'), error)
    }
  }

  private change(part: RowRecord): void {
    this.record = { ...this.record, ...part }
    if ('name' in part) this.missing.delete('name')
    this.list.beginTemplateEdit(this)
  }

  /** A name that differs from that of a group only in its case means that group. */
  private trimmedGroup(): string {
    const typed = this.record.groupName?.trim() ?? ''
    const { groups } = this.list
    return groups.includes(typed)
      ? typed
      : (groups.find((name) => name.toLowerCase() === typed.toLowerCase()) ?? typed)
  }

  private async save(): Promise<void> {
    const { isNew, list } = this
    const { name = '', description = '', keywords = '' } = this.record
    const record = { ...this.record, name, description, keywords, groupName: this.trimmedGroup() }
    this.record = record
    this.isSaving = true
    this.refresh()
    let templateSvg = ''
    try {
      if (this.drawn === undefined) this.opened ||= await this.getDiagram()
      templateSvg = this.drawn ?? this.opened
      if (!name.trim()) this.missing.add('name')
      if (!templateSvg) this.missing.add('diagram')
      if (this.missing.size > 0) return
      list.hideError()
      const previous = isNew ? undefined : (this.seen as TemplateRecord)
      const templateId = await saveTemplate({ ...record, templateSvg, previous })
      this.record = this.saved = { ...record, templateId }
      this.drawn = undefined
      this.opened = templateSvg
      await list.endTemplateEdit(record.groupName)
    } catch (error) {
      if (error instanceof TemplateOvertaken) this.becomeNew(templateSvg, error)
      else
        list.showError(isNew ? i18n('Unable to create template.') : i18n('Unable to update template.'), error)
    } finally {
      this.isSaving = false
      this.refresh()
    }
  }

  private becomeNew(diagram: string, error: TemplateOvertaken): void {
    this.record = { ...this.record, templateId: undefined }
    this.drawn = diagram
    this.list.reloadLater()
    const advice = error.isDeleted
      ? i18n('This template has been deleted meanwhile. Save again to keep yours as a new one.')
      : i18n('This template has been changed meanwhile. Save again to keep yours as a new one.')
    this.list.showError(advice, error)
  }

  private cancel(): Promise<void> {
    if (this.isNew) return this.list.removeRow(this)
    this.record = this.saved
    this.drawn = undefined
    this.opened = ''
    this.missing.clear()
    this.setOnScreen(this.isOnScreen)
    return this.list.endTemplateEdit()
  }

  refresh(): void {
    const isEdited = this.list.edited === this
    const isNeeded = this.isOnScreen || isEdited || this.domNode.contains(document.activeElement)
    this.domNode.classList.toggle('edited', isEdited)
    render(isNeeded ? this.form(isEdited) : this.record.name, this.domNode)
  }

  private form(isEdited: boolean): TemplateResult {
    const remove = i18n('Delete template')
    const deleteButton = html`<button type="button" class="delete" title=${remove} aria-label=${remove}
      @click=${() => this.list.askToDelete(this)}></button>`
    const editButtons = html`<div class="buttons">
      <button type="button" class="default" @click=${() => this.save()}>${i18n('Save')}</button>
      <button type="button" @click=${() => this.cancel()}>${i18n('Cancel')}</button>
    </div>`
    const groupTip = i18n('To add a new group type it into the group input and Save Changes.')
    return html`<fieldset ?disabled=${this.isSaving || (this.list.edited !== undefined && !isEdited)}>
      <label class="name">
        <span>${i18n('Name')} ${this.required('name')}</span>
        ${this.input('name', i18n('Enter template name'))}
      </label>
      <label class="group">
        <span>${i18n('Group')} <span class="badge" title=${groupTip}>?</span></span>
        ${this.groupInput()}
      </label>
      <label class="keywords">
        <span>${i18n('Keywords')}</span>
        ${this.input('keywords', i18n('e.g. keyword1, keyword2, keyword 3'))}
      </label>
      ${this.thumbnail()} ${this.input('description', i18n('Enter template description'))}
      ${isEdited ? editButtons : deleteButton}
    </fieldset>`
  }

  private input(key: 'name' | 'groupName' | 'keywords' | 'description', placeholder: string): TemplateResult {
    return html`<input
      name=${key}
      autocomplete="off"
      placeholder=${placeholder}
      .value=${live(this.record[key] ?? '')}
      @input=${({ target }: Event) => this.change({ [key]: (target as HTMLInputElement).value })}
    />`
  }

  /** A new name is typed; one that exists can be picked too. */
  private groupInput(): TemplateResult {
    const { groupName } = this.record
    const pick = ({ target }: Event) => this.change({ groupName: (target as HTMLSelectElement).value })
    const option = (name: string) =>
      html`<option value=${name} .selected=${live(name === groupName)}>${groupLabel(name)}</option>`
    const isListed = groupName !== undefined && this.list.groups.includes(groupName)
    return html`<span class="combo">
      ${this.input('groupName', groupName === '' ? groupLabel('') : i18n('Select Group...'))}
      <select aria-label=${i18n('Select Group...')} @change=${pick}>
        <option hidden .selected=${live(!isListed)}></option>
        ${this.list.groups.map(option)}
      </select>
    </span>`
  }

  private thumbnail(): TemplateResult {
    const { picture } = this
    const isBlank = this.drawn === '' || (this.isNew && !picture)
    const state = picture || isBlank ? '' : picture === '' ? 'failed' : 'loading'
    const captions = html`<span class="onHover">${i18n('Click to edit')}</span>
      <span class="onFocus">${i18n('Press enter to edit')}</span>`
    return html`<button type="button" class="thumbnail ${state}" title=${i18n('Edit template')}
      @click=${() => this.openEditor()}>
      ${picture ? html`<img src=${picture} alt="" />` : nothing}
      ${isBlank ? i18n('Click to Draw Diagram') : captions} ${this.required('diagram')}
    </button>`
  }

  private required(what: 'name' | 'diagram') {
    return this.missing.has(what) ? html`<span class="badge required">Required</span>` : nothing
  }
}

/** Empty for a text that is no sound drawing. */
function pictureOf(diagram: string): string {
  const root = parseSvg(diagram)
  return root ? thumbnailOf(root) : ''
}
