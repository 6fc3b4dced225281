import { html } from 'lit-html'
import { Button, type ButtonOptions } from './Button'
import { Menu, type MenuEntry } from './Menu'
import { openPopup } from './popup'
import { type Handle, Widget } from './Widget'

export interface DropDownButtonOptions extends ButtonOptions {
  /** A menu, its entries, or any widget that is to drop down. */
  dropDown?: Menu | MenuEntry[] | Widget
}

/** A button that opens a menu, or another widget, below itself. */
export class DropDownButton extends Button {
  readonly dropDown: Menu | Widget
  private popup: Handle | undefined

  constructor(options: DropDownButtonOptions = {}) {
    super(options)
    const { dropDown = [], label } = options
    this.dropDown = this.own(dropDown instanceof Widget ? dropDown : new Menu({ items: dropDown, label }))
    this.domNode.setAttribute('aria-haspopup', this.dropDown instanceof Menu ? 'menu' : 'dialog')
    this.domNode.setAttribute('aria-expanded', 'false')
    this.listen<KeyboardEvent>(this.domNode, 'keydown', (event) => {
      if (event.key !== 'ArrowDown') return
      event.preventDefault()
      event.stopPropagation()
      this.openDropDown(true)
    })
  }

  get isOpen(): boolean {
    return this.dropDown instanceof Menu ? this.dropDown.isOpen : this.popup !== undefined
  }

  openDropDown(byKey = false): void {
    if (this.disabled || this.isOpen) return
    if (this.dropDown instanceof Menu) {
      this.dropDown.open(this.domNode, 'below', byKey ? 'first' : 'none')
      return
    }
    const onClose = () => {
      this.popup = undefined
      this.domNode.setAttribute('aria-expanded', 'false')
    }
    this.popup = openPopup({ node: this.dropDown.domNode, anchor: this.domNode, onClose })
    this.domNode.setAttribute('aria-expanded', 'true')
    this.dropDown.focus()
  }

  closeDropDown(): void {
    if (this.dropDown instanceof Menu) this.dropDown.close()
    else this.popup?.remove()
  }

  protected override press(event: MouseEvent): void {
    super.press(event)
    if (this.isOpen) this.closeDropDown()
    else this.openDropDown(event.detail === 0)
  }

  protected override get mark(): unknown {
    return html`<span class="kvr-ui-arrow" aria-hidden="true"></span>`
  }
}
