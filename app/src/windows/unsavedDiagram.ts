import { log } from '../page/log'
import { asyncFunction } from '../page/remote'
import { on, onSave } from '../runtime/bridge'
import type { Editor } from './editorApi'

const askToSave = asyncFunction('askToSave')
const closeWindow = asyncFunction('close')

/** As the toolbar saves: a file without the measurements would have lost them. */
const WHOLE_DIAGRAM = { includeFieldMeasurements: true }

const MAP_PICTURE = /<g [^>]*kvr-role="(?:map|attributionText)".*?<\/g>/gs
/** A picture that has only just come has 0.8. */
const CHOSEN_OPACITY = /^<g (?=[^>]*kvr-role="map")[^>]*?(?<= )(opacity="(?!0\.8")[^"]*")/

/** What this program notes in the record of the diagram's file. */
interface DiagramFile {
  name?: string
  /** What the file holds, map pictures aside. */
  saved?: Promise<string | undefined>
}

/** What the user has made. The map's picture follows the view and the network: only its opacity counts. */
const workIn = (text: string) => text.replace(MAP_PICTURE, (group) => CHOSEN_OPACITY.exec(group)?.[1] ?? '')

/**
 * Knows whether this page's diagram is in no file yet, and can save it: for the main process, which asks before
 * it closes the window, and for the user who opens another file.
 */
export function guardUnsavedDiagram(editor: Editor): void {
  const fileOf = (): DiagramFile => editor.getFileRecord()
  let opened: File | undefined
  let endSave: ((written: boolean) => void) | undefined

  const readText = () =>
    new Promise<string>((resolve, reject) =>
      editor.store({ ...WHOLE_DIAGRAM, keepMap: true, keepDrawing: true }, resolve, reject, true),
    ).then(workIn)

  const hasUnsavedDiagram = async () =>
    editor.isDiagramDirty() && (await fileOf().saved) !== (await readText())

  const save = () =>
    new Promise<boolean>((resolve, reject) => {
      endSave = resolve
      editor.executeCommandEx('saveDiagram', () => {}, reject, WHOLE_DIAGRAM)
    })

  /** The user may draw on while the file is being saved: then the question comes again. */
  const mayReplace = async () => {
    while (await hasUnsavedDiagram()) {
      const answer = await askToSave()
      if (answer !== 'save') return answer === 'close'
      if (!(await save())) return false
    }
    return true
  }

  const open = async (file: File) => {
    if (!(await mayReplace())) return
    opened = file
    editor.executeCommandEx('loadDiagramFile', () => {}, log.error, file)
  }

  editor.on('loadFromFile', (file) => {
    if (file === opened) return { doDefault: true }
    open(file).catch(log.error)
    return undefined
  })

  editor.on('diagramFileLoaded', () => {
    const record = fileOf()
    record.saved = readText().catch(() => undefined)
    record.name = opened && `${opened.name.replace(/\.\w{3,4}$/, '')}.svg`
  })

  onSave((file, name) => {
    if (!file.type.startsWith('image/svg+xml')) return { name }
    // The user may have another diagram open when this one has been written.
    const record = fileOf()
    return {
      name: record.name ?? name,
      async onEnd(path) {
        if (path !== undefined) {
          record.saved = file.text().then(workIn)
          record.name = path.split(/[\\/]/).at(-1)
        }
        endSave?.(path !== undefined)
      },
    }
  })

  on('keeps-open-rows', () => editor.keepsOpenRows(() => closeWindow().catch(log.error)))
  on('has-unsaved-diagram', hasUnsavedDiagram)
  on('save-diagram', save)
}
