import type { DiagramEditorWeb } from '../kavri/DiagramEditorWeb'
import type { Channel } from './Channel'

/** Lets the page at the other end of the channel use the editor. */
export function offerEditor(editor: DiagramEditorWeb, channel: Channel, log: (text: string) => void): void {
  channel.bind('load', (diagram: string) =>
    answered((onDone, onError) => editor.load(diagram, () => onDone({}), onError)),
  )
  channel.bind('store', (options: Record<string, unknown>) =>
    answered((onDone, onError) =>
      editor.store(options, (diagram, relatedInfo) => onDone({ diagram, relatedInfo }), onError),
    ),
  )
  channel.bind('exportImage', (options: Record<string, unknown>) =>
    answered((onDone, onError) =>
      editor.exportImage(options, (image, relatedInfo) => onDone({ image, relatedInfo }), onError),
    ),
  )
  channel.bind('lookupVINs', (vehicleData: Parameters<DiagramEditorWeb['lookupVINs']>[0]) =>
    answered((onDone, onError) => editor.lookupVINs(vehicleData, onDone, onError)),
  )
  channel.bind('eraseDiagram', () => editor.eraseDiagram())
  channel.bind('isDiagramModified', () => editor.isStarted && editor.isDiagramDirty())
  channel.bind('hide', () => editor.hide())
  channel.bind('show', () => editor.show())
  channel.bind('resize', () => editor.resize())
  channel.bind('set', ({ propertyName, value }: { propertyName: string; value: unknown }) =>
    editor.set(propertyName, value),
  )
  channel.bind('get', (propertyName: string) => {
    log(`editor.get(${propertyName})`)
    return editor.get(propertyName)
  })
  channel.bind('on', ({ eventName, handlerId }: { eventName: string; handlerId: number }) => {
    editor.on(eventName, (...args: unknown[]) => {
      log(`fire event ${eventName}`)
      log(`call handler with ID ${handlerId}`)
      channel.notify('callHandler', { handlerId, args })
    })
  })
}

/** The failure goes to the host, which reports it as it likes. */
function answered(
  run: (onDone: (result: unknown) => void, onError: (error: Error) => true) => void,
): Promise<unknown> {
  return new Promise((resolve, reject) => {
    run(resolve, (error) => {
      reject(error)
      return true
    })
  })
}
