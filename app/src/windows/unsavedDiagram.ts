import { on, onSaveEnd } from '../runtime/bridge'
import type { Editor } from './editorApi'

/** As the toolbar saves: a file without the measurements would have lost them. */
const WHOLE_DIAGRAM = { includeFieldMeasurements: true }

/** Lets the main process ask whether this page's diagram is in no file yet, and save it. */
export function offerUnsavedDiagram(editor: Editor): void {
  /** What the last file that was written holds. */
  let saved: string | undefined
  let endSave: ((written: boolean) => void) | undefined

  onSaveEnd(async (file, written) => {
    if (!file.type.startsWith('image/svg+xml')) return
    if (written) saved = await file.text()
    endSave?.(written)
  })

  on('has-unsaved-diagram', async () => {
    if (!editor.isDiagramDirty()) return false
    return (
      saved !== (await new Promise((resolve, reject) => editor.store(WHOLE_DIAGRAM, resolve, reject, true)))
    )
  })

  on(
    'save-diagram',
    () =>
      new Promise<boolean>((resolve, reject) => {
        endSave = resolve
        editor.executeCommandEx('saveDiagram', () => {}, reject, WHOLE_DIAGRAM)
      }),
  )
}
