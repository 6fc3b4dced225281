// @ts-check
// A drawing engine in miniature with the public object that the desktop program drives. The tests put it in
// the engine's place: they are about the program, not about drawing.
;(() => {
  const kavri = { diagramManager: { documentVersion: 13 } }
  const head = '<svg xmlns="http://www.w3.org/2000/svg" diagramVersion="13" viewBox="0 0 100 100">'

  class StandInEngine {
    /** @type {Record<string, (...values: any[]) => any>} */
    handlers = {}
    /** @type {Record<string, unknown>} */
    properties = {}
    /** @type {string[]} */
    shapes = []
    dirty = false
    canPaste = false

    /** @param {undefined} _options @param {HTMLElement} element */
    constructor(_options, element) {
      this.element = element
      Object.assign(globalThis, { editor: this })
    }

    /** @param {Record<string, unknown>} options */
    async startup(options) {
      this.options = options
      this.serviceInformation = JSON.parse(await this.handlers.getServiceInformation())
    }

    show() {
      this.paint()
    }

    /** @param {string} event @param {(...values: any[]) => any} handler */
    on(event, handler) {
      this.handlers[event] = handler
    }

    /** @param {string} name */
    get(name) {
      return this.properties[name]
    }

    /** @param {string} name @param {unknown} value */
    set(name, value) {
      this.properties[name] = value
    }

    isDiagramDirty() {
      return this.dirty
    }

    isDiagramEmpty() {
      return this.shapes.length === 0
    }

    /** @param {string} shape */
    draw(shape) {
      this.shapes.push(shape)
      this.dirty = true
      this.paint()
    }

    paint() {
      this.element.innerHTML = `${head}${this.shapes.join('')}</svg>`
    }

    /** @param {unknown} _options @param {(text: string) => void} done @param {unknown} _fail @param {boolean} keepDirty */
    store(_options, done, _fail, keepDirty) {
      if (!keepDirty) this.dirty = false
      done(`<?xml version="1.0"?>\n<!--Varnolt diagram-->${head}${this.shapes.join('')}</svg>`)
    }

    /** @param {string} command @param {() => void} done */
    executeCommandEx(command, done) {
      if (command !== 'saveDiagram') throw new Error(command)
      this.store({}, (text) => this.download(text, 'image/svg+xml', 'diagram.svg'), undefined, false)
      done()
    }

    /** @param {BlobPart} content @param {string} type @param {string} name */
    download(content, type, name) {
      const link = document.createElement('a')
      link.href = URL.createObjectURL(new Blob([content], { type }))
      link.download = name
      link.click()
    }

    copy() {
      const shapes = `<svg xmlns="http://www.w3.org/2000/svg" clipboard-diagram-version="13"><g>${this.shapes.join('')}</g></svg>`
      this.handlers.setClipboardContent({ type: 'shapes', value: shapes })
    }

    paste() {
      this.handlers.getClipboardContent((/** @type {unknown} */ content) => {
        this.pasted = content
      })
    }

    /** @param {boolean} canPaste */
    clipboardContentChanged(canPaste) {
      this.canPaste = canPaste
    }

    /** @param {number} number @param {string} summary */
    showExceptionMessage(number, summary) {
      this.shown = `${number} ${summary}`
    }
  }

  Object.assign(globalThis, { kavri, __LintrovaQuorbin: StandInEngine })
})()
