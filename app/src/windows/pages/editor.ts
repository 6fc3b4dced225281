import { i18n, initializeProcess, log, setLanguageDirection } from '../../page/application'
import { endPage } from '../../page/exceptionHandlers'
import { getEngineLocale } from '../../utility/i18n'
import type { EditorClass } from '../editorApi'
import { startEditor } from '../editorStart'

declare global {
  var getEditorLocale: () => string
  /** The engine's class, set by its loader script. */
  var __LintrovaQuorbin: EditorClass | undefined
}

initializeProcess()
setLanguageDirection()
globalThis.getEditorLocale = getEngineLocale

const query = new URLSearchParams(location.search)

window.addEventListener('load', () => {
  try {
    const Editor = globalThis.__LintrovaQuorbin
    if (!Editor) throw new Error('The drawing engine is missing.')
    const editor = new Editor(undefined, document.getElementById('editor')!)
    startEditor(editor, query.get('p') ?? undefined)
    log.debug(`Editor window ${query.get('n')} ready.`)
  } catch (error) {
    endPage(error, i18n('The editor could not start.'))
  }
})
