interface Handlers {
  openFolder(name: string): void
  /** @param byKeys the user may be on the way to another one */
  selectFile(name: string, byKeys: boolean): void
  chooseFile(name: string): void
  goUp(): void
}

/** Milliseconds in which letters belong to one name. */
const TYPING = 1000

const nameOf = (item: HTMLElement) => item.textContent!
const begins = (item: HTMLElement, text: string) => nameOf(item).toLowerCase().startsWith(text)

/** The folders and files among which the user chooses. The Tab key knows all of them as one. */
export class EntryList {
  /** The user goes through the list by keys, also from folder to folder. */
  private isByKeys = false
  private typed = { text: '', at: 0 }

  constructor(
    private readonly list: HTMLElement,
    private readonly handlers: Handlers,
  ) {
    list.addEventListener('keydown', (event) => this.onKey(event))
  }

  /**
   * @param marked the one that is meant already
   * @param first what is to stay at the head
   * @returns whether the user goes on in the list
   */
  show(folders: string[], files: string[], marked: string, first: HTMLElement[] = []): boolean {
    const isInList = this.isByKeys && this.list.contains(document.activeElement)
    this.list.replaceChildren(
      ...first,
      ...folders.map((name) => this.itemOf(name, 'folder')),
      ...files.map((name) => this.itemOf(name, 'file')),
    )
    this.mark(marked)
    if (isInList) this.focus()
    return isInList && this.items.length > 0
  }

  mark(name: string): void {
    const [first] = this.items
    for (const item of this.items) {
      const isMarked = nameOf(item) === name
      item.ariaCurrent = isMarked ? 'true' : null
      item.tabIndex = -1
      if (isMarked) item.scrollIntoView({ block: 'nearest' })
    }
    const stop = this.marked ?? first
    if (stop) stop.tabIndex = 0
  }

  /** Leaves only the names with this text. */
  filter(text: string): void {
    for (const item of this.list.querySelectorAll('button'))
      item.parentElement!.hidden = !nameOf(item).toLowerCase().includes(text.toLowerCase())
  }

  focus(): void {
    this.goTo(this.marked ?? this.items[0])
  }

  private get items(): HTMLElement[] {
    return [...this.list.querySelectorAll<HTMLElement>('li:not([hidden]) > button')]
  }

  private get marked(): HTMLElement | undefined {
    return this.list.querySelector<HTMLElement>('li:not([hidden]) > [aria-current]') ?? undefined
  }

  private itemOf(name: string, kind: 'folder' | 'file'): HTMLElement {
    const item = document.createElement('li')
    const button = item.appendChild(document.createElement('button'))
    // In an Arabic list a path still runs from left to right.
    button.appendChild(document.createElement('bdi')).textContent = name
    button.className = kind
    button.addEventListener('click', ({ detail }) => this.onClick(button, detail))
    return item
  }

  /** @param count 0 for a key */
  private onClick(item: HTMLElement, count: number): void {
    const name = nameOf(item)
    this.isByKeys = count === 0
    if (item.className === 'folder') {
      // The second half of a double click would hit what lies in there.
      if (count < 2) this.handlers.openFolder(name)
    } else if (count === 1) this.handlers.selectFile(name, false)
    else if (count === 0 || (count === 2 && item === this.marked)) this.handlers.chooseFile(name)
  }

  private goTo(item: HTMLElement | undefined): void {
    if (!item) return
    this.isByKeys = true
    this.mark(nameOf(item))
    item.focus()
    if (item.className === 'file') this.handlers.selectFile(nameOf(item), true)
  }

  private onKey(event: KeyboardEvent): void {
    const { key, target, ctrlKey, altKey, metaKey, timeStamp } = event
    if (!(target instanceof HTMLButtonElement) || ctrlKey || altKey || metaKey) return
    const { items } = this
    const at = items.indexOf(target)
    const page = Math.floor(this.list.clientHeight / target.offsetHeight)
    const places: Record<string, number> = {
      ArrowDown: at + 1,
      ArrowUp: at - 1,
      PageDown: at + page,
      PageUp: at - page,
      Home: 0,
      End: items.length - 1,
    }
    const place = places[key]
    const isTyping = timeStamp - this.typed.at < TYPING
    if (place !== undefined) this.goTo(items[Math.min(Math.max(place, 0), items.length - 1)])
    else if (key === 'Backspace') {
      this.isByKeys = true
      this.handlers.goUp()
    } else if (key.length === 1 && (key !== ' ' || isTyping)) {
      const typed = (isTyping ? this.typed.text : '') + key.toLowerCase()
      this.typed = { text: typed, at: timeStamp }
      // The same letter again leads on, more of a name may still mean the same one.
      const text = typed.replace(/^(.)\1+$/, '$1')
      const start = text.length > 1 ? at : at + 1
      this.goTo([...items.slice(start), ...items.slice(0, start)].find((item) => begins(item, text)))
    } else return
    event.preventDefault()
  }
}
