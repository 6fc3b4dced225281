import { version } from '../version'
import { toError } from './failures'
import { describeStack, withoutQueries } from './stackTrace'

/** Settings of the build. Without an address nothing is ever sent; the key is 16 bytes as Base64. */
const { VITE_CRASH_REPORT_URL: url, VITE_CRASH_REPORT_KEY: key } = import.meta.env

/** Tells the maker of a failure, when the editor was built to do so. */
export function sendCrashReport(
  error: unknown,
  errorNumber: number,
  userId?: string,
  productAcronym?: string,
): void {
  if (!url) return
  const failure = toError(error)
  const report = {
    version: version.clientVersionNum,
    message: withoutQueries(failure.message),
    stackTrace: describeStack(failure),
    customData: { errorNumber, userId },
    tags: [productAcronym],
  }
  const headers = { 'Content-Type': 'application/json', 'X-ApiKey': key }
  fetch(url, { method: 'POST', headers, body: JSON.stringify(report) }).catch(() => {
    console.warn('The crash report could not be sent.')
  })
}
