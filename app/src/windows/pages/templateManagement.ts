/*
 * Starts the template manager once the page has loaded and puts back kept work if the window's
 * data names any. HandedWork gets access to the manager's state only after that has succeeded; a
 * failure is logged and leaves it out. Each editor the manager asks for is created and started
 * with the options from the same data.
 */
import { initializeProcess, setLanguageDirection, utility } from '../../page/application'
import { log } from '../../page/log'
import { on } from '../../runtime/bridge'
import { getEngineLocale, i18n } from '../../utility/i18n'
import { createEditor } from '../editorApi'
import { startTemplateEditor } from '../editorStart'
import { findKept, HandedWork } from '../handedDiagram'
import type { TemplateWindowData } from '../templateManagementWindow'
import { TemplateManagerRoot } from '../templateManager/TemplateManagerRoot'

initializeProcess()
setLanguageDirection()
globalThis.getEditorLocale = getEngineLocale

const { options, kept } = utility.data as TemplateWindowData

// The engine is there by then.
window.addEventListener('load', () => {
  const root = new TemplateManagerRoot(document.getElementById('container')!, (elementId) => {
    const editor = createEditor(elementId)
    startTemplateEditor(editor, options)
    return editor
  })

  const goOn = async () => kept && root.goOn(JSON.parse((await findKept(kept)).text))
  // Until it is shown, the program has all of it.
  const returned = goOn()
  // If the kept work can't be put back, this promise is rejected instead of answering that nothing
  // is unsaved.
  on('has-unsaved-changes', () => returned.then(() => root.hasUnsavedChanges))
  returned.then(
    () =>
      new HandedWork({
        findState: () => root.revision,
        // With nothing to look at, the text is "null", because JSON.stringify(undefined) gives no
        // string.
        look: (isLeaving) => ({
          text: JSON.stringify(root.look(isLeaving) ?? null),
          isUnsaved: root.hasUnsavedChanges,
          isOlder: root.isIncomplete(isLeaving),
        }),
        describe: () => ({}),
        findDownload() {
          const { drawn, record } = root.look() ?? {}
          return drawn ? { text: drawn, name: `${record?.name || i18n('diagram')}.svg` } : undefined
        },
        mayBeLost: () => root.hasUnsavedChanges,
      }),
    log.error,
  )
})
