import { toUrlWithSessionToken } from '../utility/Utility'

/** Shows a document of the engine in a browser window of its own. */
export function openDocumentWindow(windowName: string, title: string, path: string): void {
  const page = window.open('', windowName)?.document
  if (!page) return
  const frame = page.createElement('iframe')
  frame.src = toUrlWithSessionToken(path)
  frame.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%; border: 0'
  page.title = title
  page.body.replaceChildren(frame)
}

export function openWebPage(address: string, windowName = '_blank'): void {
  window.open(address, windowName, 'noopener')
}
