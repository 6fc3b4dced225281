import type { SpatialReference } from '../mapping/mercator'
import { askOutside } from '../utility/outside'

/** A failure that an ArcGIS server told of: it does so with status 200. */
export class EsriError extends Error {
  constructor(
    message: string,
    readonly code?: number,
    readonly details?: unknown[],
  ) {
    super(message)
  }
}

/** What a service says about itself, as far as the editor asks. */
export interface EsriDescription {
  spatialReference?: SpatialReference
  copyrightText?: string
  singleLineAddressField?: { name?: string }
  /** Addresses of vector tiles, relative to the service. */
  tiles?: string[]
  maxLOD?: number
  tileInfo?: { format?: string; spatialReference?: SpatialReference }
}

/** Goes on from the address of a service, whose own query stays. */
export function esriAddress(service: string, path: string, query = ''): string {
  const [place, ...own] = service.trim().split('?')
  const all = [own.join('?'), query].filter(Boolean).join('&')
  return `${place.replace(/\/+$/, '')}${path}${all && '?'}${all}`
}

/** The answer, unless it tells of a failure. */
export function checkEsriAnswer<Answer>(answer: unknown): Answer {
  const { error } = answer as { error?: Partial<EsriError> }
  if (error) throw new EsriError(error.message ?? '', error.code, error.details)
  return answer as Answer
}

export async function describeEsriService(service: string): Promise<EsriDescription> {
  return checkEsriAnswer(await askOutside(esriAddress(service, '', 'f=json'), { handleAs: 'json' }))
}
