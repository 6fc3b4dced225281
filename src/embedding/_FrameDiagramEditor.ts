import type { StartupConfig } from '../kavri/config'
import type { DiagramEditorWeb } from '../kavri/DiagramEditorWeb'
import { Channel } from './Channel'
import { loadEngine } from './loadEngine'
import { offerEditor } from './offerEditor'
import { whenSeen } from './whenSeen'

declare global {
  var __editor: new (options: undefined, element: HTMLElement) => DiagramEditorWeb
}

/** The page inside the frame: it runs the editor and answers the page around it. */
const query = new URLSearchParams(location.search)
const read = (name: string) => query.get(name) ?? ''
const frameId = read('f')
const prefix = `Vadazir Erivid frame[${frameId}]`
const log = (text: string) => console.log(`${prefix}: ${text}.`)

const elementOf = (id: string) => document.getElementById(id)!

function fitHeight(): void {
  const { marginTop, marginBottom } = getComputedStyle(document.body)
  const margins = [marginTop, marginBottom].map((margin) => Number.parseFloat(margin) || 0)
  elementOf('editor-container').style.height = `${innerHeight - margins[0]! - margins[1]!}px`
}

function startEditor(): DiagramEditorWeb {
  const sessionToken = query.get('t')
  const config: StartupConfig = {
    ...JSON.parse(query.get('o') ?? '{}'),
    serviceUrl: read('s'),
    userId: read('u'),
    ...(sessionToken && { sessionToken }),
  }
  const editor = new __editor(undefined, elementOf('editor-node'))
  editor.startup(config)
  editor.show()
  elementOf('editor-load-progress-indicator').style.display = 'none'
  return editor
}

async function connect(editor: DiagramEditorWeb): Promise<void> {
  log('creating editor->host channel')
  const channel = new Channel(() => window.parent, read('h'), frameId)
  offerEditor(editor, channel, log)
  log('editor->host channel ready')
  try {
    await channel.call('onEditorStartup')
    log('Editor startup complete')
  } catch (cause) {
    throw new Error(`${prefix}: Error calling onEditorStartup. ${(cause as Error).message}.`, { cause })
  }
}

fitHeight()
window.addEventListener('resize', fitHeight)
loadEngine(location.href, '__editor', query.get('t'))
window.addEventListener('load', () => {
  fitHeight()
  whenSeen(elementOf('editor-node'), () => void connect(startEditor()))
})
