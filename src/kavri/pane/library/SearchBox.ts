import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { Button, isTouchMode, TextBox, Widget } from '../../ui'

const DELAY_MS = 750
const TOUCH_DELAY_MS = 1500

const searchDelay = () => (isTouchMode() ? TOUCH_DELAY_MS : DELAY_MS)

/** The row in which symbols are searched for. It tells its owner when there is something else to show. */
export class SearchBox extends Widget {
  /** The text of the last search, as it was typed; empty when there is none. */
  currentQuery = ''
  /** From the first search until it is cancelled, the folders give way. */
  searchInProgress = false
  private readonly box: TextBox
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly onSearch: () => void,
    private readonly onCancel: () => void,
  ) {
    super({ id: 'kavri-symbols-search' })
    const { searchText } = nls.nlsSymbolManager
    this.box = this.own(
      new TextBox({
        id: 'kavri-symbols-search-box',
        label: searchText,
        placeholder: searchText,
        intermediateChanges: true,
        onChange: () => this.schedule(searchDelay()),
      }),
    ).placeAt(this)
    const clear = new Button({ label: nls.core.cancel, onClick: () => this.cancel() })
    const holder = this.own(new Widget({ id: 'kavri-symbols-search-clear' })).placeAt(this)
    this.own(clear).placeAt(holder)
    this.takeInput(this.box.control)
    this.own({ remove: () => clearTimeout(this.timer) })
  }

  private takeInput(input: HTMLInputElement | HTMLTextAreaElement): void {
    const attributes = { type: 'search', name: 'symbolSearchSelect', spellcheck: 'false' }
    for (const [name, value] of Object.entries({ ...attributes, autocorrect: 'off', autocapitalize: 'none' }))
      input.setAttribute(name, value)
    this.listen(input, 'focus blur', () => this.schedule(0))
    this.listen(input, 'keypress', (event) => event.stopPropagation())
    // It empties the field, and closes no window of the page around the editor.
    this.listen<KeyboardEvent>(input, 'keydown', (event) => {
      if (event.key === 'Escape' && input.value) event.stopPropagation()
    })
    this.listen<KeyboardEvent>(input, 'keyup', ({ key }) => key === 'Enter' && this.schedule(0))
    this.listen(input, 'click', () => isTouchMode() && input.select())
  }

  /** Forgets the text and a search that was still to come. */
  clear(): void {
    clearTimeout(this.timer)
    this.box.set('value', '', false)
    this.currentQuery = ''
    this.setInProgress(false)
  }

  private cancel(): void {
    this.clear()
    this.onCancel()
    kavri.diagramManager.focusCanvas()
    this.timer = setTimeout(this.onSearch, searchDelay())
  }

  private schedule(delay: number): void {
    const text = this.box.value ?? ''
    if (text === '' && !this.searchInProgress && delay === 0) return
    clearTimeout(this.timer)
    if (text !== this.currentQuery) this.timer = setTimeout(() => this.run(text), delay)
  }

  private run(text: string): void {
    this.currentQuery = text.trim() && text
    if (this.currentQuery) this.setInProgress(true)
    this.onSearch()
  }

  private setInProgress(isInProgress: boolean): void {
    this.searchInProgress = isInProgress
    this.domNode.classList.toggle('kavri-searching', isInProgress)
  }
}
