/*
 * Builds an editor in the page's `editor` element as soon as the module is imported. State,
 * clipboard and messaging are initialized first, then the editor is created, placed in the centre
 * pane, started and sized.
 */
import '../kavri/theme/kavri.css'
import { Clipboard } from '../kavri/Clipboard'
import { EditorMain } from '../kavri/EditorMain'
import { EditorState } from '../kavri/EditorState'
import { kavri } from '../kavri/kavri'
import { EditorMessaging } from '../kavri/service/EditorMessaging'
import { Topic } from '../kavri/tenum'
import { subscribe } from '../kavri/topic'
import { BorderContainer, Widget } from '../kavri/ui'

EditorState.initialize()
Clipboard.initialize()
EditorMessaging.initialize()
export const frame = new BorderContainer({}, document.getElementById('editor')!)

/** The drawing alone, without toolbar and library. */
export const editor = new EditorMain(frame.id)
const content = new Widget({ id: 'kavriContent' })
frame.addPane('center', content)
editor.placeAt(content)
// Both topics are subscribed to before `startup`, so what it publishes already has a listener.
subscribe(Topic.exceptionOccurred, (error, number) => console.error(number, error))
subscribe(Topic.setDefaultLayer, (name) => kavri.diagramManager.setActiveLayer(name))
editor.startup()
editor.resize()
new ResizeObserver(() => editor.resize()).observe(editor.domNode)
