import type { StartupConfig } from '../kavri/config'
import type { DiagramEditorWeb } from '../kavri/DiagramEditorWeb'
import { Channel } from './Channel'
import { loadEngine } from './loadEngine'
import { offerEditor } from './offerEditor'
import { whenSeen } from './whenSeen'

declare global {
  var __editor: new (options: undefined, element: HTMLElement) => DiagramEditorWeb
}

/** The page inside the frame: it runs the editor and answers the page around it, its host. */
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

/** Nothing for "null": pages without an origin are anybody's. */
function originOf(address: string): string | undefined {
  const origin = URL.canParse(address) ? new URL(address).origin : 'null'
  return origin === 'null' ? undefined : origin
}

/** What the editor asks for comes with its reader's cookies: only hosts that this server knows get one. */
function findHost(): string {
  const listed = document.querySelector<HTMLMetaElement>('meta[name="diagram-editor-hosts"]')?.content ?? ''
  const known = [location.origin, ...listed.split(/[\s,]+/)].map(originOf)
  const named = read('h')
  const host = originOf(named)
  if (host && known.includes(host)) return host
  const reason = `"${named}" is no host of this editor. Its administrator can list it in _FrameDiagramEditor.html: <meta name="diagram-editor-hosts" content="${named}">`
  new Channel(() => window.parent, '*', frameId).notify('onEditorRefusal', reason)
  throw new Error(`${prefix}: ${reason}`)
}

async function connect(editor: DiagramEditorWeb): Promise<void> {
  log('creating editor->host channel')
  offerEditor(editor, channel, log)
  log('editor->host channel ready')
  try {
    await channel.call('onEditorStartup', location.search)
    log('Editor startup complete')
  } catch (cause) {
    throw new Error(`${prefix}: Error calling onEditorStartup. ${(cause as Error).message}.`, { cause })
  }
}

if (window.parent === window) throw new Error(`${prefix}: this page belongs into a frame of its host.`)
const host = findHost()
const channel = new Channel(() => window.parent, host, frameId)
fitHeight()
window.addEventListener('resize', fitHeight)
loadEngine(location.href, '__editor', query.get('t'))
window.addEventListener('load', async () => {
  fitHeight()
  log(`waiting for its host, ${host}`)
  // Anybody can name a known host in the address: only that host gets the question. An older script of it can't answer.
  const given = await channel.call('onEditorLoad').catch(() => location.search)
  if (given !== location.search) throw new Error(`${prefix}: its host has not given this address.`)
  whenSeen(elementOf('editor-node'), () => void connect(startEditor()))
})
