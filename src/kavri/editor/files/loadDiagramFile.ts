import { kavri } from '../../kavri'
import { toError } from '../../service/failures'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { readDataAddress } from '../../utility/dataAddress'
import { loadWithTransaction } from '../documents/load'
import { InvalidCasebook, readDiagramOfArchive, readMobileCasebook, readWorkbook } from './archives'
import { acceptFiles, showInvalidCasebook, showLoadFailure } from './failureDialogs'
import { extensionOf, readBytes } from './reading'

type Route = (file: File) => Promise<void>

function load(file: File, text: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const loaded = () => {
      // Several files may be on their way: the one that is read first is loaded first.
      kavri.diagramManager.fileRecord.opened = file
      publish(Topic.diagramFileLoaded)
      resolve()
    }
    loadWithTransaction(text, loaded, (error) => {
      reject(error)
      return true
    })
  })
}

const loadDiagram: Route = async (file) => load(file, await file.text())
const loadMobileCasebook: Route = async (file) => load(file, readMobileCasebook(await readBytes(file)))
const loadWorkbook: Route = async (file) => load(file, readWorkbook(await readBytes(file)))
/** A data address tells that the host has to convert it. */
const loadOlderDiagram: Route = async (file) => load(file, await readDataAddress(file))

/** Tries what the file may be. What nobody here knows is left to the host; when that fails too, both reasons show. */
const loadAnyFile: Route = async (file) => {
  const diagram = readDiagramOfArchive(await readBytes(file))
  if (diagram !== undefined) return load(file, diagram)
  const convert = (asDiagram: unknown) =>
    loadOlderDiagram(file).catch((error) =>
      showLoadFailure(file.name, toError(error).message, toError(asDiagram).message),
    )
  return loadDiagram(file).catch(convert)
}

const routes = new Map<string, Route>([
  ['svg', loadDiagram],
  ['ujbx', loadWorkbook],
  ...['ruvm', 'wytm', 'qlom', 'pxam'].map((extension) => [extension, loadMobileCasebook] as const),
  ...['ikr', 'hvd', 'ruv', 'wyt', 'qlo', 'ozn', 'pxa', 'ujdt'].map(
    (extension) => [extension, loadOlderDiagram] as const,
  ),
])

/** Opens a file that the user has chosen. A failure is shown, and the diagram stays as it was. */
export async function loadDiagramFile(given: unknown): Promise<void> {
  const [file] = acceptFiles([given])
  if (!file) return
  try {
    await (routes.get(extensionOf(file)) ?? loadAnyFile)(file)
  } catch (error) {
    if (error instanceof InvalidCasebook) showInvalidCasebook()
    else showLoadFailure(file.name, toError(error).message)
  }
}
