import { strFromU8 } from 'fflate'
import { addShapesFromJSON } from '../../autodraw/geographicShapes'
import { kavri } from '../../kavri'
import { format, nls } from '../../nls'
import { toError } from '../../service/failures'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { readDataAddress } from '../../utility/dataAddress'
import { readEntry } from './archives'
import { acceptFile, showLoadFailure } from './failureDialogs'
import { readKml } from './kml'
import { extensionOf, readBytes } from './reading'

export async function importImageFile(file: unknown): Promise<void> {
  if (!acceptFile(file)) return
  const { generation } = kavri.diagramManager
  kavri.transactor.imageImport(await readDataAddress(file), undefined, undefined, false, generation)
}

/** Draws what a KML or KMZ file describes. */
export async function importKmlFile(file: unknown): Promise<void> {
  if (!acceptFile(file)) return
  const fail = (error: unknown) => {
    showLoadFailure(file.name, toError(error).message)
    return true
  }
  const { generation } = kavri.diagramManager
  try {
    const record = readKml(await readKmlText(file))
    const { symbols, connectedLines, closedShapes } = record
    if (symbols.length + connectedLines.length + closedShapes.length === 0)
      throw new Error(nls.errorMessages.mapFileWithoutPlaces)
    const onLeftOut = (count: number) =>
      publish(Topic.showWarningMessage, file.name, format(nls.errorMessages.placesLeftOut, { count }))
    addShapesFromJSON(JSON.stringify(record), () => {}, fail, { generation, onLeftOut })
  } catch (error) {
    fail(error)
  }
}

async function readKmlText(file: File): Promise<string> {
  const bytes = await readBytes(file)
  if (extensionOf(file) !== 'kmz') return strFromU8(bytes)
  const text = readEntry(bytes, (name) => name.toLowerCase().endsWith('.kml'))
  if (text === undefined) throw new Error(nls.errorMessages.diagramDataInvalid1060)
  return text
}
