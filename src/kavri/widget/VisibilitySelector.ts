/*
 * Edits a list of view marks as a multi-select list box. `refreshViewList` rebuilds the options
 * from the diagram's views and redraws. A click, or a key that is turned into one, goes through
 * `toggleOption` to `toggleMark`, whose fresh array becomes `value`; `show` draws the marks in
 * that value as selected. The list of options starts empty, so `refreshViewList` has to run before
 * there is anything to choose.
 */
import { html, render } from 'lit-html'
import { kavri } from '../kavri'
import { nls } from '../nls'
import { asView } from '../shape/roles'
import { type ValueOptions, ValueWidget } from '../ui'

/** "all", 0 for the diagram without a view, or the key of a view. */
export type ViewMark = 'all' | number

interface ViewOption {
  value: ViewMark
  label: string
}

function viewOption(shape: SVGElement): ViewOption | undefined {
  const view = asView(shape)?.getViewState()
  return view && { value: view.key, label: view.name }
}

/** The marks after a click on an option: "all" stands alone, and there is always one. */
export function toggleMark(marks: readonly ViewMark[], value: ViewMark): ViewMark[] {
  if (marks.includes(value)) {
    // Taking "all" away leaves the plain diagram: ["all"] becomes [0].
    if (value === 'all') return [0]
    const rest = marks.filter((mark) => mark !== value)
    // [2] without 2 would be empty, so it becomes ["all"]; [2, 0] becomes [0].
    return rest.length ? rest : ['all']
  }
  return value === 'all' ? ['all'] : [...marks.filter((mark) => mark !== 'all'), value]
}

/** In which views the selected shapes show. */
export class VisibilitySelector extends ValueWidget<ViewMark[]> {
  readonly control = this.domNode
  private selections: ViewOption[] = []

  constructor(options: ValueOptions<ViewMark[]> = {}) {
    super(options)
    this.addClass('kavriVisibilitySelector')
    this.domNode.setAttribute('role', 'listbox')
    this.domNode.setAttribute('aria-multiselectable', 'true')
    this.start({ label: nls.core.visibilityTitle, ...options })
    this.listen<KeyboardEvent>(this.domNode, 'keydown', (event) => this.onKey(event))
  }

  get selectedOptions(): ViewMark[] {
    return this.value ?? []
  }

  /** Brings the list in line with the views that there are. */
  refreshViewList(): void {
    // A shape without a view state yields an empty array, which `flatMap` drops.
    const views = kavri.diagramManager.findViewShapes().flatMap((shape) => viewOption(shape) ?? [])
    this.selections = [
      { value: 'all', label: nls.nlsViewSelector.allViewsLabel },
      { value: 0, label: nls.nlsViewSelector.diagramLabel },
      ...views,
    ]
    this.show()
  }

  toggleOption(value: ViewMark): void {
    this.value = toggleMark(this.selectedOptions, value)
  }

  /**
   * Reads `value` through `selectedOptions` instead of taking a parameter, so `refreshViewList`
   * can redraw with an unchanged value.
   */
  protected show(): void {
    const option = ({ value, label }: ViewOption, index: number) => {
      const selected = this.selectedOptions.includes(value)
      return html`<div
        id="viewOption${index}"
        class="kavriVisibilityOption ${selected ? 'kavriSelectedVisibilityOption' : ''}"
        role="option"
        tabindex=${index ? -1 : 0}
        aria-selected=${selected}
        @click=${() => this.toggleOption(value)}
      >
        ${label}
      </div>`
    }
    render(this.selections.map(option), this.domNode)
  }

  private onKey(event: KeyboardEvent): void {
    const options = [...this.domNode.querySelectorAll<HTMLElement>('[role=option]')]
    // With the focus on no option this is -1: down goes to the first, and up, space and Enter find
    // nothing.
    const at = options.indexOf(document.activeElement as HTMLElement)
    if (event.key === 'ArrowDown') options[at + 1]?.focus()
    else if (event.key === 'ArrowUp') options[at - 1]?.focus()
    else if (event.key === ' ' || event.key === 'Enter') options[at]?.click()
    else return
    event.preventDefault()
    event.stopPropagation()
  }
}
