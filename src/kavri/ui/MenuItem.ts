import { html, nothing, render } from 'lit-html'
import type { Menu, MenuEntry } from './Menu'
import { Widget, type WidgetOptions } from './Widget'

export interface MenuItemOptions extends WidgetOptions {
  label: string
  /** A second, quieter line. */
  description?: string
  /** Style classes of the picture. */
  iconClass?: string
  /** The keys that do the same, as shown to the user. */
  accelerator?: string
  /** Given at all, the item shows a check mark and `onChange` reports each change. */
  checked?: boolean
  onClick?(): void
  onChange?(checked: boolean): void
  /** The entries of a sub-menu, or the menu itself. */
  menuItems?: MenuEntry[] | Menu
}

/** Keys that a label names at its end, "Draw a callout (ALT/Option+C)", stand in the column of keys. */
const NAMED_KEYS = /^(.+?) ?([(（](?:ctrl|alt|delete)\b[^()]*[)）])$/i

/** One entry of a menu. It lives, and can be enabled or checked, while the menu is closed. */
export class MenuItem extends Widget {
  readonly subMenu: Menu | undefined
  readonly checkable: boolean
  private texts: Pick<MenuItemOptions, 'label' | 'description' | 'iconClass' | 'accelerator'>
  private isChecked: boolean

  constructor(
    private readonly options: MenuItemOptions,
    subMenu?: Menu,
  ) {
    super(options)
    this.subMenu = subMenu && this.own(subMenu)
    this.checkable = options.checked !== undefined
    this.isChecked = options.checked ?? false
    this.texts = options
    this.addClass('kvr-ui-menu-item')
    this.domNode.setAttribute('role', this.checkable ? 'menuitemcheckbox' : 'menuitem')
    this.domNode.tabIndex = -1
    if (subMenu) this.domNode.setAttribute('aria-haspopup', 'menu')
    this.applyOptions(options)
    this.refresh()
  }

  get label(): string {
    return this.texts.label
  }

  set label(label: string) {
    this.texts = { ...this.texts, label }
    this.refresh()
  }

  get iconClass(): string {
    return this.texts.iconClass ?? ''
  }

  set iconClass(iconClass: string) {
    this.texts = { ...this.texts, iconClass }
    this.refresh()
  }

  get checked(): boolean {
    return this.isChecked
  }

  set checked(checked: boolean) {
    const changed = checked !== this.isChecked
    this.isChecked = checked
    this.refresh()
    if (changed && this.reporting) this.options.onChange?.(checked)
  }

  /** What a click does; a menu calls it after it has closed. */
  run(): void {
    if (this.checkable) this.checked = !this.checked
    this.options.onClick?.()
  }

  private refresh(): void {
    const { description, iconClass } = this.texts
    const [, label = this.label, accelerator = this.texts.accelerator] = NAMED_KEYS.exec(this.label) ?? []
    if (this.checkable) this.domNode.setAttribute('aria-checked', String(this.isChecked))
    render(
      html`<span class=${`kvr-ui-menu-icon ${iconClass ?? ''}`.trim()} aria-hidden="true"></span>
        <span class="kvr-ui-menu-label"
          >${label}${description ? html`<small>${description}</small>` : nothing}</span
        >
        ${accelerator ? html`<span class="kvr-ui-menu-keys">${accelerator}</span>` : nothing}
        ${this.subMenu ? html`<span class="kvr-ui-menu-more" aria-hidden="true"></span>` : nothing}`,
      this.domNode,
    )
  }
}
