// The editor as a view of a React app. The app's page includes the engine ahead of the app's own script:
//   <script defer src="/editor/_DiagramEditor.js"></script>
import { useLayoutEffect, useRef } from 'react'

/**
 * Shows a stored diagram, or a new one without `text`. `onStore` gets its text when the view is left, `onError` why a
 * text can't be read: show something else then, or what is drawn next takes its place.
 * Each diagram needs a `key` of its own: without one, React goes on showing the first.
 *
 * `onStart` gets the editor. So a route can ask about measured points that are only half typed, before it is left:
 *   useBlocker(({ nextLocation }) => editor.current.keepsOpenRows(() => navigate(nextLocation)))
 */
export function Diagram({ text, onStore, onStart = () => {}, onError = console.error }) {
  const place = useRef()
  // A layout effect ends while the drawing is still in the page.
  useLayoutEffect(() => {
    // The editor removes its element in the end, and React wants to remove its own.
    const element = place.current.appendChild(document.createElement('div'))
    element.style.height = '100%'
    const editor = new window.DiagramEditor(undefined, element)
    editor.startup({ userId: 'example', serviceUrl: '/service' })
    onStart(editor)
    if (text) editor.load(text, () => {}, onError)

    const ask = (event) => {
      if (editor.isDiagramDirty()) event.preventDefault()
    }
    window.addEventListener('beforeunload', ask)
    return () => {
      window.removeEventListener('beforeunload', ask)
      // With the map as it is on the screen the text is there at once, before the editor ends.
      if (editor.isDiagramDirty()) editor.store({ keepMap: true }, onStore, console.error)
      editor.destroy()
    }
  }, [])
  return <div ref={place} style={{ height: '100vh' }} />
}
