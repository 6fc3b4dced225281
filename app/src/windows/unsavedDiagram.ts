import { on, onSaveEnd } from '../runtime/bridge'
import type { Editor } from './editorApi'

/** As the toolbar saves: a file without the measurements would have lost them. */
const WHOLE_DIAGRAM = { includeFieldMeasurements: true }

const MAP_PICTURE = /<g [^>]*kvr-role="(?:map|attributionText)".*?<\/g>/gs
/** A picture that has only just come has 0.8. */
const CHOSEN_OPACITY = /^<g (?=[^>]*kvr-role="map")[^>]*?(?<= )(opacity="(?!0\.8")[^"]*")/

/** What the user has made. The map's picture follows the view and the network: only its opacity counts. */
const workIn = (text: string) => text.replace(MAP_PICTURE, (group) => CHOSEN_OPACITY.exec(group)?.[1] ?? '')

/** Lets the main process ask whether this page's diagram is in no file yet, and save it. */
export function offerUnsavedDiagram(editor: Editor): void {
  /** What the last file that was written or opened holds. */
  let saved: Promise<string | undefined> | undefined
  let endSave: ((written: boolean) => void) | undefined

  const readText = () =>
    new Promise<string>((resolve, reject) =>
      editor.store({ ...WHOLE_DIAGRAM, keepMap: true }, resolve, reject, true),
    ).then(workIn)

  editor.on('diagramFileLoaded', () => {
    saved = readText().catch(() => undefined)
  })

  onSaveEnd(async (file, written) => {
    if (!file.type.startsWith('image/svg+xml')) return
    if (written) saved = file.text().then(workIn)
    endSave?.(written)
  })

  on('has-unsaved-diagram', async () => {
    return editor.isDiagramDirty() && (await saved) !== (await readText())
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
