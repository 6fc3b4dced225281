import { html, render } from 'lit-html'
import { sidewaysStep } from './focus'
import { Widget, type WidgetOptions } from './Widget'

/** What a tab needs of the widget that it shows. */
export interface TabPage extends Widget {
  readonly title: string
}

/** Pages of which one is shown, with their tabs above. */
export class Tabs<Page extends TabPage = TabPage> extends Widget {
  readonly pages: Page[] = []
  /** Called when another page is shown. */
  onSelect: (page: Page) => void = () => {}
  private selected: Page | undefined
  private readonly strip = document.createElement('div')
  private readonly panel = document.createElement('div')

  constructor(options: WidgetOptions = {}) {
    super(options)
    this.addClass('kvr-ui-tabs')
    this.strip.className = 'kvr-ui-tab-strip'
    this.strip.setAttribute('role', 'tablist')
    this.panel.className = 'kvr-ui-tab-panel'
    this.domNode.append(this.strip, this.panel)
    this.listen<KeyboardEvent>(this.strip, 'keydown', (event) => this.onKey(event))
  }

  override get contentNode(): HTMLElement {
    return this.panel
  }

  get selectedPage(): Page | undefined {
    return this.selected
  }

  addPage(page: Page, position = this.pages.length): void {
    this.pages.splice(position, 0, this.own(page))
    page.domNode.setAttribute('role', 'tabpanel')
    page.domNode.setAttribute('aria-labelledby', `${page.id}-tab`)
    page.placeAt(this)
    page.visible = false
    if (this.selected) this.renderStrip()
    else this.selectPage(page)
  }

  removePage(page: Page): void {
    const index = this.pages.indexOf(page)
    if (index < 0) return
    this.pages.splice(index, 1)
    page.destroy()
    if (this.selected !== page) this.renderStrip()
    else {
      this.selected = undefined
      if (this.pages[0]) this.selectPage(this.pages[0])
    }
  }

  selectPage(page: Page): void {
    const isOther = page !== this.selected
    for (const other of this.pages) other.visible = other === page
    this.selected = page
    this.renderStrip()
    if (isOther) this.onSelect(page)
  }

  /** A disabled page keeps its tab, but can't be opened. */
  enablePage(page: Page, isEnabled: boolean): void {
    page.disabled = !isEnabled
    const next = this.pages.find(({ disabled }) => !disabled)
    if (page === this.selected && page.disabled && next) this.selectPage(next)
    else this.renderStrip()
  }

  private renderStrip(): void {
    const tab = (page: Page) => {
      const selected = page === this.selected
      return html`<button
        type="button"
        form=""
        role="tab"
        id="${page.id}-tab"
        class="kvr-ui-tab"
        aria-selected=${selected}
        aria-controls=${page.id}
        tabindex=${selected ? 0 : -1}
        ?disabled=${page.disabled}
        @click=${() => this.selectPage(page)}
      >
        ${page.title}
      </button>`
    }
    render(this.pages.map(tab), this.strip)
  }

  private onKey(event: KeyboardEvent): void {
    const step = sidewaysStep(event)
    const pages = this.pages.filter(({ disabled }) => !disabled)
    const at = pages.indexOf(this.selected!)
    const to = step ? at + step : { Home: 0, End: -1 }[event.key]
    if (to === undefined) return
    event.preventDefault()
    event.stopPropagation()
    this.selectPage(pages.at(to % pages.length)!)
    this.strip.querySelector<HTMLElement>('[aria-selected=true]')?.focus()
  }
}
