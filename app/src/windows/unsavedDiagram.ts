import { on, onSaveEnd } from '../runtime/bridge'
import { type Editor, getRevision } from './editorApi'

/** As the toolbar saves: a file without the measurements would have lost them. */
const WHOLE_DIAGRAM = { includeFieldMeasurements: true }

/** Lets the main process ask what of this page's diagram is in no file yet, save it, and bring it back. */
export function offerUnsavedDiagram(editor: Editor): void {
  /** What the last file that was written holds. */
  let saved: string | undefined
  /** The editor takes a diagram that it is given for one that has a file. */
  let isRestored = false
  let toldRevision: number | undefined
  let endSave: ((written: boolean) => void) | undefined

  /** @returns the diagram's text; an empty one when nothing would be lost; nothing when it is skipped */
  async function readUnsaved(options?: { skipIfBusy: true }): Promise<string | undefined> {
    if (!isRestored && !editor.isDiagramDirty()) return ''
    const text = await new Promise<string | undefined>((resolve, reject) =>
      editor.store({ ...WHOLE_DIAGRAM, ...options }, resolve, reject, true),
    )
    return text !== undefined && text === saved ? '' : text
  }

  onSaveEnd(async (file, written) => {
    if (!file.type.startsWith('image/svg+xml')) return
    if (written) saved = await file.text()
    toldRevision = undefined
    endSave?.(written)
  })

  on('has-unsaved-diagram', async () => (await readUnsaved()) !== '')

  on('get-unsaved-news', async () => {
    const revision = getRevision()
    if (revision === toldRevision) return undefined
    toldRevision = revision
    const text = await readUnsaved({ skipIfBusy: true })
    if (text === undefined) toldRevision = undefined
    return text
  })

  on(
    'save-diagram',
    () =>
      new Promise<boolean>((resolve, reject) => {
        endSave = resolve
        editor.executeCommandEx('saveDiagram', () => {}, reject, WHOLE_DIAGRAM)
      }),
  )

  on('restore-diagram', async (text: string) => {
    await new Promise((resolve, reject) => editor.load(text, resolve, reject))
    isRestored = true
  })
}
