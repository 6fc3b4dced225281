import { EditorState } from '../EditorState'
import { kavri } from '../kavri'
import { runForUser } from '../pane/ShapePropertyDialog'
import { imageFileTypeRegEx } from '../tenum'
import { SingletonEvent } from '../utility/SingletonEvent'
import { HostService } from './HostService'

type IsPicture = (file: File) => boolean

const isPicture: IsPicture = ({ type }) => imageFileTypeRegEx.test(type)

function refuse({ dataTransfer }: DragEvent): void {
  if (dataTransfer) dataTransfer.effectAllowed = dataTransfer.dropEffect = 'none'
}

function offerCopy({ dataTransfer }: DragEvent): void {
  if (dataTransfer) dataTransfer.dropEffect = 'copy'
}

function takeFile({ dataTransfer }: DragEvent): void {
  const file = dataTransfer?.files[0]
  if (!file) return
  if (isPicture(file)) EditorState.executeCommand('importImageFile', file)
  else runForUser('loadDiagramFile', () => EditorState.executeCommand('loadDiagramFile', file))
}

const createEvents = () => ({
  dragEnterEditor: new SingletonEvent(refuse),
  dragOverEditor: new SingletonEvent(refuse),
  dropOnEditor: new SingletonEvent(refuse),
  dragEnterCanvas: new SingletonEvent(offerCopy),
  dragOverCanvas: new SingletonEvent(offerCopy),
  dropOnCanvas: new SingletonEvent<[event: DragEvent, isPicture: IsPicture], void>(takeFile),
})

/** Files that the user drags from elsewhere: the drawing takes them, the rest of the editor doesn't. */
class ExternalDragDropService extends HostService<ReturnType<typeof createEvents>> {
  private listening = new AbortController()

  constructor() {
    const notInitialized = 'external drag/drop singleton not initialized'
    const initializedTwice = 'external drag/drop singleton already initialized'
    super({ notInitialized, initializedTwice }, createEvents)
  }

  initialize(editorElement: HTMLElement): void {
    this.start()
    this.listening = new AbortController()
    const { dragEnterEditor, dragOverEditor, dropOnEditor, ...canvas } = this.events
    this.listen(editorElement, 'dragenter', (event) => dragEnterEditor.fire(event))
    this.listen(editorElement, 'dragover', (event) => dragOverEditor.fire(event))
    this.listen(editorElement, 'drop', (event) => dropOnEditor.fire(event))
    const { svgroot } = kavri.diagramManager
    this.listen(svgroot, 'dragenter', (event) => canvas.dragEnterCanvas.fire(event))
    this.listen(svgroot, 'dragover', (event) => canvas.dragOverCanvas.fire(event))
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
      event.preventDefault()
      tell(event as DragEvent)
    }
    target.addEventListener(type, handler, { signal: this.listening.signal })
  }
}

export const ExternalDragDrop = new ExternalDragDropService()
