/*
 * Turns an address or a name into a list of places through a web service. The shared
 * searchForLocations calls the find of its scheme, builds locations from what comes back, drops
 * those without valid coordinates and hands the rest to onSuccess. A find builds the address of
 * its request, has readAnswer make sure that an object came back, and throws when the service
 * reports a failure. Such a failure ends in searchForLocations, which takes the key out of the
 * message and lets explain choose better words before onError gets it.
 */
import { isRecord } from '../../mapping/configuration'
import type { Declaration, SchemeProperties } from '../../mapping/ServiceRegistry'
import { nls } from '../../nls'
import { askOutside, serviceAddresses, withoutSecret } from '../../utility/outside'
import { getJsonP, RequestError } from '../../utility/UtilityXhr'
import { checkEsriAnswer, describeEsriService, EsriError, esriAddress } from '../esri'
import type { _GeocodeSchemeBase, LocationError } from './_GeocodeSchemeBase'

const texts = nls.nlsGis
const encode = encodeURIComponent

/**
 * Latitude comes first here whatever the order in the answer, and a part that the answer lacks is
 * undefined.
 */
type Found = [latitude: number | undefined, longitude: number | undefined, description: string | undefined]

interface Geocoder extends _GeocodeSchemeBase {
  key?: string
  serverURL?: string
  additionalOptions?: Record<string, string>
  /** What the server wants a whole address to be called. */
  singleLineField?: Promise<string>
  find(text: string): Promise<Found[]>
  /** Better words than the usual ones. */
  explain?(error: LocationError): string | undefined
}

const common: SchemeProperties<Geocoder> = {
  searchForLocations(text, onSuccess, onError) {
    // Missing coordinates are let through to the filter, which decides. A missing description
    // turns into the coordinates, such as [52.5,13.4].
    const toLocations = (found: Found[]) =>
      found
        .map(([latitude, longitude, description]) =>
          this.createGeoLocation(latitude!, longitude!, description),
        )
        .filter((location) => this.containsValidLatLong(location))
    // Both callbacks go into the same then, so an error that onSuccess throws doesn't reach
    // onError as a failed search.
    this.find(text)
      .then(toLocations)
      .then(onSuccess, (failure: LocationError) => {
        // The key has to go first, since handleLocationRequestError logs the message.
        failure.message = withoutSecret(failure.message, this.key)
        const error = this.handleLocationRequestError(failure)
        onError(Object.assign(error, { message: this.explain?.(error) ?? error.message }))
      })
  },
}

const scheme = (label: string, properties: SchemeProperties<Geocoder>): Declaration<_GeocodeSchemeBase> => [
  { getLabel: () => label, ...common, ...properties },
]

async function readAnswer<Answer>(request: Promise<unknown>): Promise<Answer> {
  // A RequestError with status 200 means that the service answered, but not with JSON. It is
  // swallowed here, so answer becomes undefined and the check below reports an invalid response;
  // other errors keep their own message.
  const answer = await request.catch((error) => {
    const isNoJson = error instanceof RequestError && error.response?.status === 200
    if (!isNoJson) throw error
  })
  if (!isRecord(answer)) throw new Error(texts.invalidGeolocationResponse)
  return answer as Answer
}

const ask = <Answer>(url: string, secret?: string) =>
  readAnswer<Answer>(askOutside(url, { handleAs: 'json', secret }))

const optionsOf = ({ additionalOptions = {} }: Geocoder) => Object.entries(additionalOptions)

const asQuery = (options: [string, string][]) =>
  options.map(([name, value]) => `&${name}=${encode(value)}`).join('')

/** How Azure and Bing tell of a failure. */
interface Refusable {
  errorDetails?: string | string[]
  statusCode?: number
}

/**
 * Details may be one text or a list; flat makes both a list, so ['a', 'b'] reads 'a b'. The status
 * goes along as errorNumber, which explain compares with 401.
 */
function checkRefusal({ errorDetails, statusCode }: Refusable, key: string | undefined): void {
  if (!errorDetails) return
  throw Object.assign(new Error(withoutSecret([errorDetails].flat().join(' '), key)), {
    errorNumber: statusCode,
  })
}

interface AzureAnswer extends Refusable {
  features?: {
    geometry?: { coordinates?: number[] }
    properties?: { address?: { formattedAddress?: string } }
  }[]
}

interface BingAnswer extends Refusable {
  resourceSets?: { resources?: { point?: { coordinates?: number[] }; name?: string }[] }[]
}

interface EsriAnswer {
  candidates?: { address?: string; location?: { x?: number; y?: number } }[]
}

interface GoogleAnswer {
  status?: string
  error_message?: string
  results?: { geometry?: { location?: { lat?: number; lng?: number } }; formatted_address?: string }[]
}

const ESRI_ADDRESS_PARTS = ['country', 'neighborhood', 'city', 'subregion', 'region', 'postal']
const ESRI_SINGLE_LINE = 'SingleLine'

/**
 * A failed description is logged and doesn't reject: the usual name is used then, as it is without
 * a serverURL or when the description names no field.
 */
async function findSingleLineField(serverURL: string | undefined): Promise<string> {
  const description = serverURL ? await describeEsriService(serverURL).catch(console.error) : undefined
  return description?.singleLineAddressField?.name ?? ESRI_SINGLE_LINE
}

export const geocodeSchemes: Readonly<Record<string, Declaration<_GeocodeSchemeBase>>> = {
  Azure: scheme(texts.azureLocationSchemeLabel, {
    async find(text) {
      const query = `subscription-key=${encode(this.key ?? '')}&query=${encode(text)}${asQuery(optionsOf(this))}`
      const url = `${serviceAddresses.azure}/geocode?api-version=2025-01-01&${query}&top=20`
      const answer = await ask<AzureAnswer>(url, this.key)
      checkRefusal(answer, this.key)
      // GeoJSON puts longitude before latitude: [13.4, 52.5] gives latitude 52.5.
      return (answer.features ?? []).map(({ geometry, properties }) => [
        geometry?.coordinates?.[1],
        geometry?.coordinates?.[0],
        properties?.address?.formattedAddress,
      ])
    },
    explain: ({ errorNumber }) => (errorNumber === 401 ? texts.invalidAzureMapsKey : undefined),
  }),

  Bing: scheme(texts.bingLocationSchemeLabel, {
    async find(text) {
      const options = asQuery(optionsOf(this))
      // With options the search goes by the parts of an address, and the text is only its street
      // line; without them it is a free query.
      const query = `${options ? 'addressLine' : 'q'}=${encode(text)}${options}`
      const url = `${serviceAddresses.bing}/REST/v1/Locations?${query}&maxResults=20&key=${encode(this.key ?? '')}`
      const answer = await readAnswer<BingAnswer>(
        getJsonP(url, (full) => askOutside(full, { secret: this.key })),
      )
      checkRefusal(answer, this.key)
      return (answer.resourceSets?.[0]?.resources ?? []).map(({ point, name }) => [
        point?.coordinates?.[0],
        point?.coordinates?.[1],
        name,
      ])
    },
    explain: ({ errorNumber }) => (errorNumber === 401 ? texts.invalidBingMapsKey : undefined),
  }),

  ESRI: scheme(texts.esriLocationScemeLabel, {
    async find(text) {
      // Keeps the promise rather than its result, so searches that start together share one
      // request for the description.
      this.singleLineField ??= findSingleLineField(this.serverURL)
      const options = optionsOf(this)
      const field = options.length > 0 ? 'address' : await this.singleLineField
      const parts = asQuery(options.filter(([name]) => ESRI_ADDRESS_PARTS.includes(name)))
      const query = `f=json&outSR=4326&${encode(field)}=${encode(text)}${parts}`
      const url = esriAddress(
        this.serverURL || serviceAddresses.esriGeocoder,
        '/findAddressCandidates',
        query,
      )
      const { candidates = [] } = checkEsriAnswer<EsriAnswer>(await ask(url))
      // x is the longitude and y the latitude, in degrees because of outSR=4326.
      return candidates.map(({ location, address }) => [location?.y, location?.x, address])
    },
    explain(error: Error) {
      if (!(error instanceof EsriError)) return undefined
      if (error.code === 400 && error.details?.[0]) return String(error.details[0])
      return error.code === 500 ? texts.getLocationServerError : undefined
    },
  }),

  Google: scheme(texts.googleLocationSchemeLabel, {
    async find(text) {
      // Two options give country:DE|postal_code:10115 in the end: the values are encoded, while
      // colon and bar stay as separators.
      const components = optionsOf(this).map(([name, value]) => `${name}:${encode(value)}`)
      const query = `sensor=false&language=en&address=${encode(text)}&key=${encode(this.key ?? '')}`
      const filter = components.length > 0 ? `&components=${components.join('|')}` : ''
      const url = `${serviceAddresses.google}/geocode/json?${query}${filter}`
      const { results = [], status, error_message } = await ask<GoogleAnswer>(url, this.key)
      // An empty list is a proper answer only with ZERO_RESULTS; with another status it stands for
      // a failure, such as a refused key.
      if (results.length === 0 && status !== 'ZERO_RESULTS')
        throw new Error(withoutSecret(error_message || status || texts.invalidGeolocationResponse, this.key))
      return results.map(({ geometry, formatted_address }) => [
        geometry?.location?.lat,
        geometry?.location?.lng,
        formatted_address,
      ])
    },
  }),
}
