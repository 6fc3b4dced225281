/*
 * Decides what becomes of files dragged over the editor or dropped on it. Browser events on the
 * editor's element and on the drawing's root are passed to separate events built around refuse,
 * offerCopy and takeFiles, and a host can register a handler for them by name. All listeners hang
 * on one abort signal, so reset removes them together. The diagram manager must have its root
 * before initialize runs, as the listeners are put on that element.
 */
import { EditorState } from '../EditorState'
import { kavri } from '../kavri'
import { format, nls } from '../nls'
import { runForUser } from '../pane/ShapePropertyDialog'
import { showPictureTypes } from '../pane/toolbar/importImage'
import { imageFileTypeRegEx, Topic } from '../tenum'
import { publish } from '../topic'
import { SingletonEvent } from '../utility/SingletonEvent'
import { HostService } from './HostService'

type IsPicture = (file: File) => boolean

const isPicture: IsPicture = ({ type }) => imageFileTypeRegEx.test(type)
/** Not every system knows the type of the pictures that telephones take. */
const isOtherPicture: IsPicture = ({ type, name }) =>
  /^image\/(?!jpeg|gif|png|tiff|svg)/.test(type) || /\.hei[cf]$/i.test(name)
/**
 * Goes by the ending of the name, .kml or .kmz in upper or lower case, and not by the type.
 */
const isMap = ({ name }: File) => /\.km[lz]$/i.test(name)

function refuse({ dataTransfer }: DragEvent): void {
  // With the effect 'none' the browser shows that nothing can be dropped here.
  if (dataTransfer) dataTransfer.effectAllowed = dataTransfer.dropEffect = 'none'
}

function offerCopy({ dataTransfer }: DragEvent): void {
  if (dataTransfer) dataTransfer.dropEffect = 'copy'
}

/** All pictures, or the first file of another kind. The user is told which ones are left out. */
function takeFiles({ dataTransfer }: DragEvent): void {
  const files = [...(dataTransfer?.files ?? [])]
  const others = files.filter((file) => !isPicture(file) && !isOtherPicture(file))
  const pictures = files.filter(isPicture)
  // Dropping a.png, b.kml and c.txt takes a.png and leaves out the other two. Without a.png, b.kml
  // is taken as the first of the others and c.txt is left out. No files at all give an empty list,
  // and nothing runs.
  const taken = pictures.length ? pictures : others.slice(0, 1)
  if (pictures.length) EditorState.executeCommand('importImageFile', ...pictures)
  else if (taken.length) {
    // Whatever isn't a map by its name is loaded as a diagram.
    const command = isMap(taken[0]) ? 'importKMLFile' : 'loadDiagramFile'
    runForUser(command, () => EditorState.executeCommand(command, ...taken))
  }
  // Pictures of other types are neither taken nor named in the warning below; this call is what
  // answers for them.
  if (files.some(isOtherPicture)) showPictureTypes()
  const leftOut = others.filter((each) => !taken.includes(each)).map(({ name }) => name)
  const message = format(nls.errorMessages.filesLeftOut, { file: leftOut.join(', ') })
  // The empty detail makes the toaster show the summary alone.
  if (leftOut.length) publish(Topic.showWarningMessage, message, '')
}

/**
 * Called anew at each start, so handlers that a host registered don't outlive a reset.
 */
const createEvents = () => ({
  dragEnterEditor: new SingletonEvent(refuse),
  dragOverEditor: new SingletonEvent(refuse),
  dropOnEditor: new SingletonEvent(refuse),
  dragEnterCanvas: new SingletonEvent(offerCopy),
  dragOverCanvas: new SingletonEvent(offerCopy),
  dropOnCanvas: new SingletonEvent<[event: DragEvent, isPicture: IsPicture], void>(takeFiles),
})

/** Files that the user drags from elsewhere: the drawing takes them, the rest of the editor doesn't. */
class ExternalDragDropService extends HostService<ReturnType<typeof createEvents>> {
  /**
   * This first controller just gives the field a value. An aborted signal can't be used again, so
   * initialize makes a new one.
   */
  private listening = new AbortController()

  constructor() {
    const notInitialized = 'external drag/drop singleton not initialized'
    const initializedTwice = 'external drag/drop singleton already initialized'
    super({ notInitialized, initializedTwice }, createEvents)
  }

  initialize(editorElement: HTMLElement): void {
    // Comes first, so that a second initialize throws before it can add the listeners twice.
    this.start()
    this.listening = new AbortController()
    const { dragEnterEditor, dragOverEditor, dropOnEditor, ...canvas } = this.events
    this.listen(editorElement, 'dragenter', (event) => dragEnterEditor.fire(event))
    this.listen(editorElement, 'dragover', (event) => dragOverEditor.fire(event))
    this.listen(editorElement, 'drop', (event) => dropOnEditor.fire(event))
    const { svgroot } = kavri.diagramManager
    this.listen(svgroot, 'dragenter', (event) => canvas.dragEnterCanvas.fire(event))
    this.listen(svgroot, 'dragover', (event) => canvas.dragOverCanvas.fire(event))
    // The test for pictures goes along, so that a host's handler can sort the files by the same
    // rule; takeFiles does without it.
    this.listen(svgroot, 'drop', (event) => canvas.dropOnCanvas.fire(event, isPicture))
  }

  override reset(): void {
    super.reset()
    this.listening.abort()
  }

  /** Without this the page would open the file. What the drawing gets doesn't reach the editor around it. */
  private listen(target: Element, type: string, tell: (event: DragEvent) => void): void {
    const handler = (event: Event) => {
      event.stopPropagation()
      // Cancelling dragenter and dragover is also what makes the browser accept the element as a
      // target and send a drop.
      event.preventDefault()
      tell(event as DragEvent)
    }
    target.addEventListener(type, handler, { signal: this.listening.signal })
  }
}

export const ExternalDragDrop = new ExternalDragDropService()
