import { kavri } from '../kavri'
import type { GeoBox, GeographicShapes } from '../mapping/record'
import { Service } from '../mapping/services'
import { nls } from '../nls'
import { toError } from '../service/failures'
import type { GeomRect } from '../utility/GeomRect'
import { RequestError } from '../utility/UtilityXhr'

/** A source of the streets and buildings of an area; hosts declare their own on it. */
export class _AutoDrawSchemeBase extends Service {
  /** `onSuccess` gets the JSON text of the geographic shapes in that part of the diagram. */
  addShapes(_rect: GeomRect, _onSuccess: (json: string) => void, onError: (message: string) => void): void {
    onError(nls.errorMessages.autoDrawError)
  }
}

/** The source answered, but is of no use: the message says it all. */
export class UnfitSource extends Error {}

/** Makes `addShapes` of a function that fetches the shapes of an area on earth. */
export function fetchingShapes<Source>(
  fetchShapes: (source: Source, box: GeoBox) => Promise<GeographicShapes>,
) {
  return function addShapes(
    this: Source,
    ...[rect, onSuccess, onError]: Parameters<_AutoDrawSchemeBase['addShapes']>
  ) {
    const map = kavri.diagramManager.getMapLayer()
    const turn = map.getTurn()
    const area = rect.getTransformedBoundingBox(turn.inverse())
    const [min, max] = [area.PtBottomLeft(), area.PtTopRight()].map((corner) =>
      map.getMapPosition(turn.apply(corner)),
    )
    if (!min || !max) return onError(nls.errorMessages.noLocation)
    const bbox = {
      MinLongitude: min.longitude,
      MinLatitude: min.latitude,
      MaxLongitude: max.longitude,
      MaxLatitude: max.latitude,
    }
    fetchShapes(this, bbox).then(
      (record) => onSuccess(JSON.stringify({ ...record, bbox })),
      (failure) => onError(explain(toError(failure))),
    )
  }
}

function explain(error: Error): string {
  if (error instanceof UnfitSource) return error.message
  const response = error instanceof RequestError ? error.response : undefined
  const isRefusal = response && response.status !== 200
  const reason = isRefusal ? `Response: ${response.status}, ${response.statusText}` : error.message
  return `${nls.errorMessages.autoDrawError} (${reason})`
}
