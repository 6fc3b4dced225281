/*
 * Builds the row of toolbar tabs and keeps the selected tab and its strip in step. A press on a
 * tab, a sideways key or a caller ends in select, which marks the tabs, swaps the visible strips
 * and then records the name. A tab has to be added before it can be shown or selected; for an
 * unknown name those calls do nothing.
 */
import { nls } from '../../nls'
import { id } from '../../tenum'
import { sidewaysStep, type Widget } from '../../ui'

export type TabName = 'home' | 'draw' | 'views' | 'map'

/** The tabs of the toolbar; each shows the strip of the same name. */
export class ToolbarTabs {
  selectedTabName: TabName | undefined
  private readonly tabs = new Map<TabName, HTMLElement>()

  constructor(
    private readonly list: HTMLElement,
    private readonly strips: Readonly<Record<TabName, Widget>>,
  ) {
    list.addEventListener('keydown', (event) => this.onKey(event))
  }

  add(name: TabName, shown: boolean): void {
    const tab = document.createElement('li')
    tab.id = `${id.toolbarNavTabPrefix}${name}`
    tab.setAttribute('role', 'tab')
    tab.setAttribute('aria-controls', stripId(name))
    const text = tab.appendChild(document.createElement('span'))
    tab.ariaLabel = text.textContent = text.dataset['text'] = nls.nlsToolbar[name]
    tab.addEventListener('pointerdown', () => this.select(name))
    tab.addEventListener('click', () => this.select(name))
    this.tabs.set(name, tab)
    this.list.append(tab)
    this.show(name, shown)
    this.mark(tab, false)
  }

  isShown(name: TabName): boolean {
    return this.tabs.get(name)?.hidden === false
  }

  show(name: TabName, shown: boolean): void {
    const tab = this.tabs.get(name)
    if (tab) tab.hidden = !shown
  }

  select(name: TabName): void {
    const tab = this.tabs.get(name)
    // A mouse press selects on pointerdown, and the click that follows ends here because the name
    // is already selected.
    if (!tab || name === this.selectedTabName) return
    for (const other of this.tabs.values()) this.mark(other, other === tab)
    // Selecting a hidden tab brings it into view, whereas show leaves the selection as it is.
    tab.hidden = false
    if (this.selectedTabName) this.strips[this.selectedTabName].visible = false
    this.strips[name].visible = true
    this.selectedTabName = name
  }

  private mark(tab: HTMLElement, selected: boolean): void {
    tab.classList.toggle('kvr-tbar-selected', selected)
    tab.setAttribute('aria-selected', String(selected))
    // The selected tab alone stays in the Tab order; the others are reached with the sideways
    // keys, through onKey.
    tab.tabIndex = selected ? 0 : -1
  }

  private onKey(event: KeyboardEvent): void {
    const step = sidewaysStep(event)
    if (!step) return
    const shown = [...this.tabs.keys()].filter((name) => this.isShown(name))
    // The index wraps at both ends: with three shown tabs, 2 + 1 gives 3 % 3 = 0, the first tab,
    // and 0 - 1 gives -1, which at() reads as the last.
    const at = shown.indexOf(this.selectedTabName!) + step
    const next = shown.at(at % shown.length)!
    this.select(next)
    this.tabs.get(next)?.focus()
    event.preventDefault()
    event.stopPropagation()
  }
}

export const stripId = (name: TabName) => `kvr-${name}-toolbar`
