const ofWindow = new WeakSet<Event>()
/** What has lost the focus with the window, and gets it back with it. */
let kept: EventTarget | null = null

function sort(event: Event): void {
  const { target, type } = event
  if (target === window) return
  const isLoss = type === 'blur' || type === 'focusout'
  const isKept = isLoss ? target === document.activeElement && !document.hasFocus() : target === kept
  kept = isKept ? target : null
  if (isKept) ofWindow.add(event)
}

for (const type of ['blur', 'focusout', 'focus', 'focusin'])
  globalThis.window?.addEventListener(type, sort, { capture: true })

/** Whether an element tells of the focus only because the user looks into another window, or is back. */
export const isOfWindow = (event: Event): boolean => ofWindow.has(event)
