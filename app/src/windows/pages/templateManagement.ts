import { initializeProcess, setLanguageDirection, utility } from '../../page/application'
import { on } from '../../runtime/bridge'
import { getEngineLocale } from '../../utility/i18n'
import type { UserOptions } from '../../utility/pageMessages'
import { createEditor } from '../editorApi'
import { startTemplateEditor } from '../editorStart'
import { TemplateManagerRoot } from '../templateManager/TemplateManagerRoot'

initializeProcess()
setLanguageDirection()
globalThis.getEditorLocale = getEngineLocale

// The engine is there by then.
window.addEventListener('load', () => {
  const root = new TemplateManagerRoot(document.getElementById('container')!, (elementId) => {
    const editor = createEditor(elementId)
    startTemplateEditor(editor, utility.data as UserOptions)
    return editor
  })

  on('has-unsaved-changes', () => root.hasUnsavedChanges)
})
