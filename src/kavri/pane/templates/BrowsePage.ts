import { html, render } from 'lit-html'
import { nls } from '../../nls'
import { Button, Select, type TabPage, TextBox, Widget } from '../../ui'

/** No group can have this value: each of theirs begins with the mark. */
const ALL_GROUPS = 'all'
const GROUP_MARK = ':'

export interface BrowsePageOptions {
  /** Another group is chosen, or the search is cleared. */
  onChoice(): void
  onTyping(): void
  onBrowseAll(): void
}

/** The tab that narrows the list to a group and a search text. */
export class BrowsePage extends Widget implements TabPage {
  readonly title = nls.nlsTemplateManager.browseAllTemplates
  /** The place around which the list was made; nothing while it is made by group and search. */
  private nearTo: string | undefined
  private readonly groups: Select
  private readonly search: TextBox
  private readonly browseAll: Button

  constructor(private readonly options: BrowsePageOptions) {
    super({ id: 'kvr-template-mgr-browse-all-pane' })
    const { templateGroups, enterSearch } = nls.nlsTemplateManager
    this.groups = this.own(
      new Select({ id: 'kvr-template-mgr-group-select', label: templateGroups, onChange: options.onChoice }),
    )
    this.search = this.own(
      new TextBox({
        id: 'kvr-template-mgr-search-txt',
        label: enterSearch,
        placeholder: enterSearch,
        intermediateChanges: true,
        onChange: () => {
          this.refresh()
          options.onTyping()
        },
      }),
    )
    this.browseAll = this.own(
      new Button({ id: 'kvr-template-mgr-browse-tmpl-btn', label: this.title, onClick: options.onBrowseAll }),
    )
    this.setGroups([])
    this.clearSearch()
  }

  /** Empty for the default group; nothing for all groups. */
  get group(): string | undefined {
    const { value } = this.groups
    return value?.startsWith(GROUP_MARK) ? value.slice(GROUP_MARK.length) : undefined
  }

  get searchText(): string {
    return this.search.value?.trim() ?? ''
  }

  /** The chosen group stays if it is still there. */
  setGroups(names: readonly string[]): void {
    const { allTemplateGroupsLabel, defaultTemplateGroupLabel } = nls.nlsTemplateManager
    const { group } = this
    this.groups.options = [
      { value: ALL_GROUPS, label: allTemplateGroupsLabel },
      ...names.map((name) => ({ value: GROUP_MARK + name, label: name || defaultTemplateGroupLabel })),
    ]
    if (group === undefined || !names.includes(group)) this.groups.set('value', ALL_GROUPS, false)
  }

  clearSearch(): void {
    this.search.set('value', '', false)
    this.refresh()
  }

  showNearTo(place: string | undefined): void {
    this.nearTo = place
    this.refresh()
  }

  private refresh(): void {
    const { templateGroups, clearSearch, templatesNear } = nls.nlsTemplateManager
    const clear = () => {
      this.clearSearch()
      this.search.focus()
      this.options.onChoice()
    }
    render(
      html`<div id="kvr-template-mgr-selectors">
        <div id="kvr-template-mgr-contain1" ?hidden=${this.nearTo !== undefined}>
          <label id="kvr-template-mgr-group-select-contain">${templateGroups} ${this.groups.domNode}</label>
          ${this.search.domNode}
          <button
            type="button"
            form=""
            id="kvr-template-mgr-search-clear-btn"
            title=${clearSearch}
            ?hidden=${!this.search.value}
            @click=${clear}
          >×</button>
        </div>
        <div id="kvr-template-mgr-contain2" ?hidden=${this.nearTo === undefined}>
          <div id="kvr-template-mgr-loc-cont">
            ${templatesNear} <b id="kvr-template-mgr-loc">${this.nearTo}</b>
          </div>
          ${this.browseAll.domNode}
        </div>
      </div>`,
      this.domNode,
    )
  }
}
