/** Runs once the element has a size, be it in a tab that is opened later: an editor can't start unseen. */
export function whenSeen(element: HTMLElement, run: () => void): void {
  let isWaiting = true
  const tryNow = () => {
    if (!isWaiting || !element.offsetWidth || !element.offsetHeight) return
    isWaiting = false
    observer.disconnect()
    run()
  }
  // What the editor puts into the page would come too late for the layout that is being told.
  const observer = new ResizeObserver(() => setTimeout(tryNow))
  observer.observe(element)
  tryNow()
}
