// The diagram of a record in a web page. It is loaded, drawn on and stored, and stays unsaved when that fails.
// The page includes the editor's engine: <script defer src="/editor/_DiagramEditor.js"></script>

/** By the records' addresses: which version the page has, which text was left unsaved, and which was sent last. */
const known = new Map()
/** There is one editor in a page. */
let open

const CHANGED = `Somebody else has saved this diagram since you opened it.
Keep yours with "Save" in the editor's toolbar, then load the page again to see the other one.`

const STRAY = "the answer isn't the record's. If you are signed out, sign in again in another window."

// Nothing is saved by itself: the browser asks before a drawing is lost.
addEventListener('beforeunload', (event) => {
  if (open?.isUnsaved() || [...known.values()].some(({ unsaved }) => unsaved)) event.preventDefault()
})

/**
 * Shows the diagram of a record.
 * @param {HTMLElement} place needs a height. It may be hidden at first, as in a tab that is opened later.
 * @param {string} address of the record: GET answers the diagram's text or an empty one, PUT takes it
 * @param {object} [options]
 * @param {boolean} [options.readOnly]
 * @param {(isUnsaved: boolean) => void} [options.onChange] is called first when the diagram is shown
 * @param {(error: Error) => void} [options.onError] hears why the diagram can't be shown
 */
export function openDiagram(place, address, { readOnly = false, onChange, onError = console.error } = {}) {
  // A page may have thrown the former one away.
  open?.close()
  // The editor removes its element in the end, and a framework wants to remove its own.
  const element = place.appendChild(document.createElement('div'))
  element.style.height = '100%'
  const closing = new AbortController()
  const { signal } = closing
  /** The editor, as long as the diagram is shown. */
  let editor
  let record
  let lastSave = Promise.resolve()

  const isUnsaved = () => Boolean(record?.unsaved || editor?.isDiagramDirty())
  const tell = () => onChange?.(isUnsaved())

  async function start() {
    const text = await read()
    await whenReady(element, signal)
    const starting = new window.DiagramEditor(undefined, element)
    signal.addEventListener('abort', () => starting.destroy())
    // Its toolbar could still erase the diagram.
    const mode = { readOnlyMode: readOnly, showToolbar: !readOnly }
    starting.startup({ userId: 'example', serviceUrl: '/service', ...mode })
    if (text) await new Promise((resolve, reject) => starting.load(text, resolve, asHandled(reject)))
    if (signal.aborted) return
    editor = starting
    editor.on('diagramDirty', tell)
    tell()
  }

  async function read() {
    record = known.get(address)
    if (record?.unsaved) return record.unsaved
    const { version, text } = await get({ signal })
    record = { version }
    known.set(address, record)
    return text
  }

  async function get(options) {
    const response = await fetch(address, { ...options, cache: 'no-store' })
    return { version: versionOf(response, "The diagram can't be loaded"), text: await response.text() }
  }

  /** Only what the record was read with may be replaced. */
  const put = (text) => fetch(address, { method: 'PUT', headers: { 'If-Match': record.version }, body: text })

  async function send(text) {
    const mine = [record.sent, text]
    record.sent = text
    const response = await put(text)
    if (response.status !== 412) return response
    // The record may have the diagram from here, and only its answer was lost on the way.
    const newest = await get()
    if (!mine.includes(newest.text)) throw new Error(CHANGED)
    record.version = newest.version
    return put(text)
  }

  /** `true`: it isn't stored before the server has it. */
  const write = () =>
    new Promise((resolve, reject) => editor.store({ ignoreMapError: true }, resolve, asHandled(reject), true))

  async function store() {
    // In a tab that wasn't opened yet there may be a diagram that was left unsaved.
    const writing = editor ? write() : record?.unsaved
    // Drawing goes on while the text is sent.
    const revision = editor?.getRevision()
    const text = await writing
    // Whoever hasn't drawn doesn't replace the diagram of somebody who has.
    if (!isUnsaved()) return
    record.version = versionOf(await send(text), 'The diagram was not saved')
    // What was left meanwhile may be newer.
    if (!signal.aborted || record.unsaved === text) record.unsaved = undefined
    if (signal.aborted) return
    if (revision !== undefined) editor.markStored(revision)
    tell()
  }

  const diagram = {
    /** Has all other methods, once the diagram is shown. */
    get editor() {
      return editor
    },
    isUnsaved,
    /** Ends once the record has what was drawn. When that fails, the diagram stays unsaved. */
    save() {
      lastSave = lastSave.catch(() => {}).then(store)
      return lastSave
    },
    /** For a view that is left. What is unsaved comes back with its record, as long as the page is open. */
    close() {
      // With the map as it is on the screen the text is there at once.
      const keep = (text) => {
        record.unsaved = text
      }
      if (editor && isUnsaved()) editor.store({ keepMap: true }, keep, asHandled(console.error), true)
      editor = undefined
      closing.abort()
      element.remove()
      if (open === diagram) open = undefined
    },
  }
  open = diagram
  start().catch((error) => {
    if (signal.aborted) return
    // In an empty editor the next drawing would take the place of the one that can't be read.
    diagram.close()
    onError(error)
  })
  return diagram
}

/** A server that wants its user to sign in again answers with another page, as if all were well. */
function versionOf(response, problem) {
  // A proxy that compresses the answer puts W/ before its version.
  const version = response.headers.get('ETag')?.replace(/^W\//, '')
  if (response.ok && version && !response.redirected) return version
  throw new Error(`${problem}: ${response.ok ? STRAY : response.status}`)
}

/** An error callback that returns true spares the user the editor's own message. */
const asHandled = (report) => (error) => {
  report(error)
  return true
}

/** The engine has come with the page. An editor can't start where nobody sees it. */
async function whenReady(element, signal) {
  if (document.readyState !== 'complete')
    await new Promise((resolve) => addEventListener('load', resolve, { once: true }))
  await new Promise((resolve) => {
    const observer = new ResizeObserver(() => {
      if (!element.clientWidth || !element.clientHeight) return
      observer.disconnect()
      setTimeout(resolve)
    })
    observer.observe(element)
    signal.addEventListener('abort', () => observer.disconnect())
  })
  signal.throwIfAborted()
}
