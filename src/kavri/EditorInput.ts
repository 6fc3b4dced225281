import { loadDiagramFile } from './editor/files/loadDiagramFile'
import { HostService } from './service/HostService'
import { Topic } from './tenum'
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
    this.subscriptions.subscribe(Topic.cmdLoadDiagramFile, (file) => {
      this.events.loadFromFile.fire(file)
    })
  }
}

export const EditorInput = new EditorInputService()
