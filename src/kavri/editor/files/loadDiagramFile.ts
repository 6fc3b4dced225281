import { kavri } from '../../kavri'
import { toError } from '../../service/failures'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { readDataAddress } from '../../utility/dataAddress'
import { DiagramOvertaken, type LoadRequest, loadWithTransaction, requestLoad } from '../documents/load'
import { InvalidCasebook, readDiagramOfArchive, readMobileCasebook, readWorkbook } from './archives'
import { acceptFiles, showInvalidCasebook, showLoadFailure } from './failureDialogs'
import { extensionOf, readBytes } from './reading'

type Route = (file: File, request: LoadRequest) => Promise<void>

function load(file: File, request: LoadRequest, text: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const loaded = () => {
      // Several files may be on their way.
      kavri.diagramManager.fileRecord.opened = file
      publish(Topic.diagramFileLoaded)
      resolve()
    }
    const failed = (error: Error) => {
      reject(error)
      return true
    }
    loadWithTransaction(text, loaded, failed, request)
  })
}

const loadDiagram: Route = async (file, request) => load(file, request, await file.text())
const loadMobileCasebook: Route = async (file, request) =>
  load(file, request, readMobileCasebook(await readBytes(file)))
const loadWorkbook: Route = async (file, request) => load(file, request, readWorkbook(await readBytes(file)))
/** A data address tells that the host has to convert it. */
const loadOlderDiagram: Route = async (file, request) => load(file, request, await readDataAddress(file))

/** Tries what the file may be. What nobody here knows is left to the host; when that fails too, both reasons show. */
const loadAnyFile: Route = async (file, request) => {
  const diagram = readDiagramOfArchive(await readBytes(file))
  if (diagram !== undefined) return load(file, request, diagram)
  const convert = (asDiagram: unknown) => {
    if (asDiagram instanceof DiagramOvertaken) throw asDiagram
    const fail = (error: unknown) => showFailure(file, error, toError(asDiagram).message)
    return loadOlderDiagram(file, request).catch(fail)
  }
  return loadDiagram(file, request).catch(convert)
}

const routes = new Map<string, Route>([
  ['svg', loadDiagram],
  ['ujbx', loadWorkbook],
  ...['ruvm', 'wytm', 'qlom', 'pxam'].map((extension) => [extension, loadMobileCasebook] as const),
  ...['ikr', 'hvd', 'ruv', 'wyt', 'qlo', 'ozn', 'pxa', 'ujdt'].map(
    (extension) => [extension, loadOlderDiagram] as const,
  ),
])

/** Whoever has opened another file since misses nothing. */
function showFailure({ name }: File, error: unknown, ...more: string[]): void {
  if (error instanceof InvalidCasebook) showInvalidCasebook()
  else if (!(error instanceof DiagramOvertaken)) showLoadFailure(name, toError(error).message, ...more)
}

/** Opens a file that the user has chosen. A failure is shown, and the diagram stays as it was. */
export async function loadDiagramFile(given: unknown): Promise<void> {
  const [file] = acceptFiles([given])
  if (!file) return
  try {
    await (routes.get(extensionOf(file)) ?? loadAnyFile)(file, requestLoad())
  } catch (error) {
    showFailure(file, error)
  }
}
