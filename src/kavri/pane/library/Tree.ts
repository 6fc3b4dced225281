import { html, nothing, render, type TemplateResult } from 'lit-html'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { Widget } from '../../ui'
import { type Item, isRoot } from './items'

declare module '../../topic' {
  interface TopicValues {
    [Topic.showSymbols]: [folder: Item]
  }
}

/**
 * The folders of one layer. One top-level folder is open at a time; it closes again when a folder in it is
 * chosen, and names that one, which leaves the room to the thumbnails.
 */
export class Tree extends Widget {
  private roots: readonly Item[] = []
  /** Id of the top-level folder that was clicked last. */
  private selectedRoot: string | undefined
  private isExpanded = false
  /** The folder whose content is shown. */
  private chosen: Item | undefined
  private nodeCount = 0

  constructor(id: string) {
    super({ id, className: 'tree hidden' })
  }

  /** What was open or chosen stays so. */
  refreshTree(items: readonly Item[]): void {
    this.roots = items.filter(isRoot)
    this.refresh()
  }

  selectFirstChild(): void {
    const first = this.roots.find(({ empty }) => !empty)
    this.select(first, first)
  }

  clearSelection(): void {
    this.select(undefined, undefined)
  }

  private select(root: Item | undefined, chosen: Item | undefined, isExpanded = false): void {
    this.selectedRoot = root?.id
    this.chosen = chosen
    this.isExpanded = isExpanded
    this.refresh()
  }

  private onClick(event: Event, item: Item, root: Item): void {
    event.stopPropagation()
    // The label of an inner folder is about to go, and the keys would be lost with it.
    const rootNode = (event.currentTarget as Element).closest('.kavri-symbol-tree > li')
    rootNode?.querySelector('span')?.focus({ preventScroll: true })
    const showsFolders = item === root && !!root.children
    if (showsFolders) this.toggle(root)
    else {
      this.select(root, item)
      publish(Topic.showSymbols, item)
    }
    publish(Topic.resizeSymbolManager, !showsFolders)
    publish(Topic.clearSearchBox)
  }

  private toggle(root: Item): void {
    this.select(root, undefined, !(this.isExpanded && this.selectedRoot === root.id))
    publish(Topic.emptySymbols)
    publish(Topic.clearSelectedLayerNode)
  }

  private refresh(): void {
    this.nodeCount = this.roots.length
    const nodes = this.roots.map((root, at) => this.renderRoot(root, at + 1))
    render(html`<div><ul class="kavri-symbol-tree">${nodes}</ul></div>`, this.domNode)
  }

  private renderRoot(root: Item, count: number): TemplateResult {
    const isSelected = root.id === this.selectedRoot
    const chosen = isSelected ? this.chosen : undefined
    const isOpen = isSelected && this.isExpanded
    return html`<li
      id="${this.id}${count}"
      class=${root.empty ? 'hidden' : nothing}
      @click=${(event: Event) => this.onClick(event, root, root)}
    ><span
        role="button"
        tabindex="0"
        class=${chosen ? 'kavri-tree-selected' : nothing}
        aria-current=${chosen ? 'true' : nothing}
        aria-expanded=${root.children ? String(isOpen) : nothing}
      >${chosen && !isRoot(chosen) ? `${root.name} (${chosen.name})` : root.name}</span
      >${isOpen ? this.renderChildren(root, root) : nothing}</li>`
  }

  private renderChildren({ children }: Item, root: Item): unknown {
    const nodes = children?.map(
      (item) => html`<li
        id="${this.id}${++this.nodeCount}"
        @click=${(event: Event) => this.onClick(event, item, root)}
      ><span role="button" tabindex="0">${item.name}</span>${this.renderChildren(item, root)}</li>`,
    )
    return nodes ? html`<ul>${nodes}</ul>` : nothing
  }
}
