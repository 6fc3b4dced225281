import { i18n, initializeProcess, log, setLanguageDirection } from '../../page/application'
import { endPage } from '../../page/exceptionHandlers'
import { getEngineLocale } from '../../utility/i18n'
import { createEditor } from '../editorApi'
import { startEditor } from '../editorStart'

initializeProcess()
setLanguageDirection()
globalThis.getEditorLocale = getEngineLocale

const query = new URLSearchParams(location.search)

window.addEventListener('load', () => {
  try {
    startEditor(createEditor('editor'), query.get('p') ?? undefined)
    log.debug(`Editor window ${query.get('n')} ready.`)
  } catch (error) {
    endPage(error, i18n('The editor could not start.'))
  }
})
