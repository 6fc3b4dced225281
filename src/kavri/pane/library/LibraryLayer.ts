import { html, render } from 'lit-html'
import { type LayerName, Topic } from '../../tenum'
import { publish } from '../../topic'
import { isTouchMode, Widget } from '../../ui'
import { Localization } from '../../utility/Localization'
import { toUrl } from '../../utility/Utility'
import { getWithSessionToken, handleError } from '../../utility/UtilityXhr'
import type { HostRecords } from './hostRecords'
import { type Exclusions, filterLibrary, type Item, isRoot, readLibrary } from './items'
import { Tree } from './Tree'

export interface LayerEntry {
  name: LayerName
  label: string
  file: string
  /** Regions and collections don't count. */
  isUnfiltered?: boolean
  /** No folder is shown until the user has chosen one. */
  startsClosed?: boolean
  withHostFolders?(items: readonly Item[], records: HostRecords): Item[]
}

/** What the library has for one layer of the drawing. Its own element is the layer's button. */
export class LibraryLayer extends Widget {
  readonly tree: Tree
  /** The file's and the host's; none until the file has arrived. */
  items: readonly Item[] = []
  /** Id of the folder whose thumbnails are shown. */
  selectedNode: string | undefined
  private fileItems: readonly Item[] | undefined
  private request = new AbortController()

  constructor(
    readonly entry: LayerEntry,
    private readonly records: HostRecords,
  ) {
    super({ id: `${entry.name}-layer`, className: 'navElem' })
    this.tree = this.own(new Tree(`${entry.name}-tree`))
    this.domNode.role = 'button'
    this.domNode.tabIndex = 0
    render(html`<span class="base-layer-txt">${entry.label}</span>`, this.domNode)
    this.listen(this.domNode, 'click', () => publish(Topic.cmdChangeLayer, entry.name))
    this.listen(this.domNode, 'pointerenter pointerleave', ({ type }) =>
      this.domNode.classList.toggle('navElemHover', type === 'pointerenter' && !isTouchMode()),
    )
    this.own({ remove: () => this.request.abort() })
  }

  set selected(isSelected: boolean) {
    this.domNode.classList.toggle('navElemSel', isSelected)
    this.domNode.ariaPressed = String(isSelected)
    this.tree.domNode.classList.toggle('hidden', !isSelected)
    if (isSelected) this.showButton(true)
  }

  showButton(isShown: boolean): void {
    this.domNode.style.display = isShown ? 'table' : 'none'
  }

  /** Whether the file came, and no newer request has been made meanwhile. */
  async load(excluded: Exclusions): Promise<boolean> {
    this.request.abort()
    this.request = new AbortController()
    const { signal } = this.request
    try {
      const address = toUrl(Localization.getResourcePath(this.entry.file))
      const items = readLibrary(await getWithSessionToken(address, { handleAs: 'json', signal }))
      if (signal.aborted) return false
      this.fileItems = this.entry.isUnfiltered ? items : filterLibrary(items, excluded, reportHollowFolder)
    } catch (error) {
      if (!signal.aborted) handleError(error)
      return false
    }
    this.refresh()
    return true
  }

  /** After the file or a record of the host has changed. The chosen folder stays, if it is still there. */
  refresh(): void {
    if (!this.fileItems) return
    this.items = this.entry.withHostFolders?.(this.fileItems, this.records) ?? this.fileItems
    this.tree.refreshTree(this.items)
    if (this.selectedNode !== undefined && !this.selectedFolder) {
      this.selectedNode = undefined
      this.tree.clearSelection()
    }
  }

  get selectedFolder(): Item | undefined {
    return this.items.find(({ id, empty }) => id === this.selectedNode && !empty)
  }

  /** The folder that is shown when the layer is chosen. */
  openFolder(): Item | undefined {
    if (this.selectedNode === undefined && !this.entry.startsClosed) {
      this.selectedNode = this.items.find((item) => isRoot(item) && !item.empty)?.id
      this.tree.selectFirstChild()
    }
    return this.selectedFolder
  }
}

function reportHollowFolder({ id }: Item): void {
  publish(Topic.exceptionOccurred, new Error(`Folder does not have children; folder ID: ${id}`))
}
