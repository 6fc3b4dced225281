import { sidewaysStep } from './focus'
import { MenuItem, type MenuItemOptions } from './MenuItem'
import type { Place, Point } from './placing'
import { closeAllPopups, isInPopup, openPopup } from './popup'
import { type Handle, Widget, type WidgetOptions } from './Widget'

export type MenuEntry = MenuItemOptions | 'separator'

export interface MenuOptions extends WidgetOptions {
  items?: MenuEntry[]
  /** What the menu offers, for those who can't see where it opened. */
  label?: string
}

const SUB_MENU_DELAY_MS = 200

export class Menu extends Widget {
  readonly items: MenuItem[] = []
  onClose: () => void = () => {}
  private popup: Handle | undefined
  private nested = false
  private openedSub: MenuItem | undefined
  private hovered: MenuItem | undefined
  private hoverTimer: ReturnType<typeof setTimeout> | undefined

  constructor(options: MenuOptions = {}) {
    super(options)
    this.addClass('kvr-ui-menu')
    this.domNode.setAttribute('role', 'menu')
    this.domNode.tabIndex = -1
    if (options.label) this.domNode.setAttribute('aria-label', options.label)
    for (const entry of options.items ?? []) this.add(entry)
    this.listen<PointerEvent>(this.domNode, 'pointermove', (event) => this.onHover(event))
    this.listen<MouseEvent>(this.domNode, 'click', (event) => this.onClick(event))
    this.listen<KeyboardEvent>(this.domNode, 'keydown', (event) => this.onKey(event))
    this.listen(this.domNode, 'contextmenu', (event) => event.preventDefault())
  }

  /** Appends an entry; answers its item, or nothing for a separator. */
  add(entry: MenuEntry): MenuItem | undefined {
    if (entry === 'separator') {
      const line = document.createElement('div')
      line.className = 'kvr-ui-menu-separator'
      line.setAttribute('role', 'separator')
      this.domNode.append(line)
      return undefined
    }
    const { menuItems } = entry
    const subMenu = Array.isArray(menuItems) ? new Menu({ items: menuItems, label: entry.label }) : menuItems
    const item = this.own(new MenuItem(entry, subMenu))
    this.items.push(item)
    item.placeAt(this)
    return item
  }

  /** Removes all entries. */
  clear(): void {
    for (const item of this.items.splice(0)) item.destroy()
    this.domNode.replaceChildren()
  }

  get isOpen(): boolean {
    return this.popup !== undefined
  }

  /** Opens the menu beside an element or at a point of the page. */
  open(anchor: Element | Point, place: Place = 'below', focusItem: 'first' | 'last' | 'none' = 'none'): void {
    if (this.isOpen) return
    const opener = anchor instanceof Element ? (anchor.querySelector('[aria-haspopup]') ?? anchor) : undefined
    this.nested = isInPopup(opener)
    opener?.setAttribute('aria-expanded', 'true')
    const onClose = () => {
      opener?.setAttribute('aria-expanded', 'false')
      this.popup = undefined
      clearTimeout(this.hoverTimer)
      this.openedSub = this.hovered = undefined
      this.onClose()
    }
    this.popup = openPopup({ node: this.domNode, anchor, place, onClose })
    const usable = this.usable()
    const item = focusItem === 'first' ? usable[0] : focusItem === 'last' ? usable.at(-1) : undefined
    ;(item ?? this).domNode.focus({ preventScroll: true })
  }

  close(): void {
    this.popup?.remove()
  }

  override destroy(): void {
    this.close()
    super.destroy()
  }

  private usable(): MenuItem[] {
    return this.items.filter((item) => !item.disabled && item.visible)
  }

  private itemAt(target: EventTarget | null): MenuItem | undefined {
    return this.items.find((item) => target instanceof Node && item.domNode.contains(target))
  }

  /** Moves only: a menu that opens under a resting pointer isn't hovered. */
  private onHover({ target, pointerType }: PointerEvent): void {
    const item = this.itemAt(target)
    if (!item || item === this.hovered || pointerType === 'touch') return
    this.hovered = item
    clearTimeout(this.hoverTimer)
    ;(item.disabled ? this : item).domNode.focus({ preventScroll: true })
    if (item === this.openedSub) return
    this.hoverTimer = setTimeout(() => {
      this.closeSub()
      if (item.subMenu && !item.disabled) this.openSub(item)
    }, SUB_MENU_DELAY_MS)
  }

  private onClick(event: MouseEvent): void {
    event.stopPropagation()
    const item = this.itemAt(event.target)
    if (item) this.choose(item)
  }

  private choose(item: MenuItem, byKey = false): void {
    if (item.disabled) return
    if (item.subMenu) {
      this.openSub(item, byKey)
      return
    }
    closeAllPopups()
    item.run()
  }

  private openSub(item: MenuItem, byKey = false): void {
    this.openedSub = item
    item.subMenu!.open(item.domNode, 'aside', byKey ? 'first' : 'none')
  }

  private closeSub(): void {
    this.openedSub?.subMenu?.close()
    this.openedSub = undefined
  }

  private onKey(event: KeyboardEvent): void {
    const items = this.usable()
    const at = items.findIndex((item) => item.domNode === document.activeElement)
    const current = items[at]
    const inwards = sidewaysStep(event)
    const goTo = (index: number) => items.at(index % items.length)?.domNode.focus()
    if (event.key === 'ArrowDown') goTo(at + 1)
    else if (event.key === 'ArrowUp') goTo(at <= 0 ? -1 : at - 1)
    else if (event.key === 'Home') goTo(0)
    else if (event.key === 'End') goTo(-1)
    else if (event.key === 'Enter' || event.key === ' ') current && this.choose(current, true)
    else if (inwards > 0) current?.subMenu && this.openSub(current, true)
    else if (inwards < 0 && this.nested) this.close()
    else if (event.key === 'Tab') closeAllPopups()
    else if (event.key.length === 1 && !event.ctrlKey && !event.metaKey) this.focusByLetter(event.key, at)
    event.preventDefault()
    event.stopPropagation()
  }

  private focusByLetter(letter: string, from: number): void {
    const items = this.usable()
    const rotated = [...items.slice(from + 1), ...items.slice(0, from + 1)]
    rotated.find((item) => item.label.toLowerCase().startsWith(letter.toLowerCase()))?.domNode.focus()
  }
}
