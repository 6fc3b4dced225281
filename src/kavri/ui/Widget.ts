import { registry } from './registry'
import { watchTitles } from './tooltip'
import { isOfWindow } from './windowFocus'

/** Anything that can be undone by its owner: a subscription, a listener, a pop-up. */
export interface Handle {
  remove(): void
}

export interface WidgetOptions {
  /** Id of the widget and of its element. */
  id?: string
  /** The command or field that the widget stands for; several widgets may share one. */
  key?: string
  /** Further style classes of the element, separated by blanks. */
  className?: string
  tooltip?: string
  disabled?: boolean
}

/**
 * An element with typed properties. A property is read and set by name (`widget.disabled = true`),
 * or with `set(name, value, report)` when the change must not be reported.
 */
export class Widget {
  readonly id: string
  readonly key: string | undefined
  readonly domNode: HTMLElement
  /** What is shown and hidden with the widget: itself, or a box that holds its label too. */
  frame: HTMLElement
  protected reporting = true
  private readonly lifetime = new AbortController()
  private readonly owned: (Handle | Widget)[] = []
  private isDisabled = false
  private tip = ''

  constructor(options: WidgetOptions = {}, domNode: HTMLElement = document.createElement('div')) {
    this.domNode = this.frame = domNode
    this.id = options.id || domNode.id || registry.uniqueId()
    this.key = options.key
    domNode.id = this.id
    this.addClass(options.className)
    registry.add(this)
    watchTitles()
  }

  get<K extends keyof this>(name: K): this[K] {
    return this[name]
  }

  /** Sets a property; with `report` false its change stays unannounced. */
  set<K extends keyof this>(name: K, value: this[K], report = true): void {
    const before = this.reporting
    this.reporting = report
    try {
      this[name] = value
    } finally {
      this.reporting = before
    }
  }

  get disabled(): boolean {
    return this.isDisabled
  }

  set disabled(disabled: boolean) {
    this.isDisabled = disabled
    this.domNode.classList.toggle('kvr-ui-disabled', disabled)
    this.showDisabled(disabled)
  }

  get tooltip(): string {
    return this.tip
  }

  set tooltip(text: string) {
    this.tip = text
    if (text) this.domNode.title = text
    else this.domNode.removeAttribute('title')
  }

  get visible(): boolean {
    return this.frame.style.display !== 'none'
  }

  set visible(visible: boolean) {
    this.frame.style.display = visible ? '' : 'none'
  }

  addClass(names: string | undefined): void {
    if (names?.trim()) this.domNode.classList.add(...names.trim().split(/\s+/))
  }

  placeAt(parent: Element | Widget, position?: number): this {
    const node = parent instanceof Widget ? parent.contentNode : parent
    node.insertBefore(this.domNode, position === undefined ? null : (node.children[position] ?? null))
    return this
  }

  /** Where children of this widget go. */
  get contentNode(): HTMLElement {
    return this.domNode
  }

  /** Called once, when the widget is in the page. */
  startup(): void {}

  focus(): void {
    this.domNode.focus()
  }

  /** Ties something to the life of this widget; returns it. */
  own<T extends Handle | Widget>(thing: T): T {
    this.owned.push(thing)
    return thing
  }

  /**
   * Listens to an event for as long as the widget lives. The focus that comes and goes with the window is no event:
   * who looks into another one goes on typing where he was.
   */
  listen<E extends Event>(
    target: EventTarget,
    types: string,
    handler: (event: E) => void,
    options: AddEventListenerOptions = {},
  ): void {
    const hear = (event: Event) => isOfWindow(event) || handler(event as E)
    for (const type of types.split(' '))
      target.addEventListener(type, hear, { ...options, signal: this.lifetime.signal })
  }

  get destroyed(): boolean {
    return this.lifetime.signal.aborted
  }

  destroy(): void {
    if (this.destroyed) return
    this.lifetime.abort()
    for (const thing of this.owned.splice(0).reverse())
      if (thing instanceof Widget) thing.destroy()
      else thing.remove()
    registry.remove(this)
    this.domNode.remove()
  }

  /** Passes the disabled state on to the native control inside. */
  protected showDisabled(disabled: boolean): void {
    this.domNode.setAttribute('aria-disabled', String(disabled))
  }

  /** Options that have a setter which subclasses extend; they call this when they are complete. */
  protected applyOptions(options: WidgetOptions): void {
    if (options.tooltip) this.tooltip = options.tooltip
    if (options.disabled) this.disabled = true
  }
}
