/*
 * Turns the commands for loading and importing files, which arrive as topics, into calls of the
 * file readers, once initialize has run. Diagram files pass through one shared SingletonEvent,
 * while pictures and maps run inside whileArriving. A host can also hand over casebook bytes
 * directly and gets the diagram text, or the failure, through callbacks.
 */
import { whileArriving } from './diagram/transactor/pasting'
import { readMobileCasebook } from './editor/files/archives'
import { importImageFiles, importKmlFile } from './editor/files/importFiles'
import { loadDiagramFile } from './editor/files/loadDiagramFile'
import { type OnError, reporting } from './service/failures'
import { HostService } from './service/HostService'
import { Topic } from './tenum'
import { publish } from './topic'
import { SingletonEvent } from './utility/SingletonEvent'

const createEvents = () => ({ loadFromFile: new SingletonEvent(loadDiagramFile) })

/** Files that the user chooses or drops: diagrams, pictures and maps. */
class EditorInputService extends HostService<ReturnType<typeof createEvents>> {
  constructor() {
    const notInitialized = 'EditorInput not initialized'
    super({ notInitialized, initializedTwice: 'EditorInput is already initialized' }, createEvents)
  }

  initialize(): void {
    this.start()
    // Used for pictures only: a rejected import becomes an exception event instead of an unhandled
    // rejection.
    const report = (error: unknown) => publish(Topic.exceptionOccurred, error)
    this.subscriptions.subscribe(Topic.cmdLoadDiagramFile, (file) => void this.events.loadFromFile.fire(file))
    this.subscriptions.subscribe(
      Topic.cmdImportImageFile,
      (...files) => void whileArriving(importImageFiles(files)).catch(report),
    )
    this.subscriptions.subscribe(Topic.cmdImportKMLFile, (file) => void whileArriving(importKmlFile(file)))
  }

  getDiagramFromMobileCasebook(
    bytes: ArrayBuffer | Uint8Array,
    onDiagram: (diagramText: string) => void,
    onError: OnError,
  ): void {
    this.checkInitialized()
    let diagram: string
    try {
      diagram = readMobileCasebook(new Uint8Array(bytes))
    } catch (error) {
      reporting(onError)(error)
      return
    }
    // Called outside the try, so an exception thrown by the callback itself is not passed to
    // onError as a reading failure.
    onDiagram(diagram)
  }
}

export const EditorInput = new EditorInputService()
