import { kavri } from '../../kavri'
import '../config'
import { isNonEmptyString } from './values'

/** Address of a file of the engine, named by its path, as in "kavri/misc/Attributions.pdf". */
export function toUrl(path: string): string {
  return new URL(path, kavri.baseUrl ?? document.baseURI).href
}

/** The same for files that the page loads by address alone, without headers. */
export function toUrlWithSessionToken(path: string): string {
  const url = new URL(toUrl(path))
  const token = sessionTokenFor(url.href)
  if (token) url.searchParams.set('t', token)
  return url.href
}

/** The session token, when the address belongs to the engine or to one of its services. */
export function sessionTokenFor(address: string): string | undefined {
  const { sessionToken, serviceUrl, templateServiceUrl } = kavri.config
  if (!isNonEmptyString(sessionToken)) return undefined
  const trusted = ['', serviceUrl, templateServiceUrl].filter((url) => url !== undefined).map(originOf)
  return trusted.includes(originOf(address)) ? sessionToken : undefined
}

/** `URL.origin` is "null" for schemes of our own. */
function originOf(address: string): string {
  const { protocol, host } = new URL(toUrl(address))
  return `${protocol}//${host}`
}
