/** Milliseconds after which nobody expects an answer to a key or a press any more. */
const LONGEST_WAIT = 1000

const isExpected = ({ timeStamp }: Event) => performance.now() - timeStamp < LONGEST_WAIT

const isPasteKey = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  (ctrlKey || metaKey) && key.toLowerCase() === 'v'

/** The events that ask once more for the same. */
function repeat(event: Event): Event[] {
  if (event instanceof KeyboardEvent) return [new KeyboardEvent('keydown', event)]
  // A menu is made for the press.
  const types =
    (event as MouseEvent).button === 2 ? ['pointerdown', 'contextmenu', 'pointerup'] : [event.type]
  return types.map((type) => new PointerEvent(type, event))
}

/**
 * While the window has the focus nobody watches the clipboard, which a remote desktop fills also then. So who asks for
 * pasting, by a key, a menu or the toolbar, is heard again if there is something after all.
 * @param look finds out whether there is something to paste that the editor didn't know of
 */
export function repeatPasting(look: () => Promise<boolean>): void {
  const repeated = new WeakSet<Event>()
  const hear = async (event: Event) => {
    const { target } = event
    if (repeated.has(event) || (event instanceof KeyboardEvent && !isPasteKey(event))) return
    const isNews = await look()
    // What the editor doesn't take is meant for a text.
    if (!isNews || !event.defaultPrevented || !isExpected(event)) return
    for (const again of repeat(event)) {
      repeated.add(again)
      target?.dispatchEvent(again)
    }
  }
  for (const type of ['keydown', 'contextmenu'])
    window.addEventListener(type, (event) => void hear(event), { capture: true })
  const findButton = ({ target }: Event) =>
    target instanceof Element ? target.closest<HTMLButtonElement>('#kvr-tbar-paste') : null
  // Mostly it knows before it is pressed.
  window.addEventListener('pointerover', (event) => void (findButton(event) && look()))
  window.addEventListener('pointerup', async (event) => {
    const button = findButton(event)
    if (button?.disabled && (await look()) && isExpected(event)) button.click()
  })
}
