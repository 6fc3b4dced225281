const ofWindow = new WeakSet<Event>()
/** What has lost the focus with the window, and gets it back with it. */
let kept: EventTarget | null = null

function sort(event: Event): void {
  const { target, type } = event
  const isLoss = type === 'blur' || type === 'focusout'
  if (target === window) {
    if (!isLoss && kept !== document.activeElement) leave()
    return
  }
  const isKept = isLoss ? target === document.activeElement && !document.hasFocus() : target === kept
  kept = isKept ? target : null
  if (isKept) ofWindow.add(event)
}

/** The focus has gone elsewhere while the window was away, of which the browser says nothing. */
function leave(): void {
  const left = kept
  for (const type of ['blur', 'focusout'])
    left?.dispatchEvent(new FocusEvent(type, { bubbles: type === 'focusout' }))
}

for (const type of ['blur', 'focusout', 'focus', 'focusin'])
  globalThis.window?.addEventListener(type, sort, { capture: true })

/** Whether an element tells of the focus only because the user looks into another window, or is back. */
export const isOfWindow = (event: Event): boolean => ofWindow.has(event)
