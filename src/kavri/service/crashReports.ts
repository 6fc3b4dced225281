import { version } from '../version'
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
  const { message, stack } = error instanceof Error ? error : new Error(String(error))
  const report = {
    version: version.clientVersionNum,
    message: withoutQueries(message),
    stackTrace: stack && describeStack(Object.assign(new Error(message), { stack })),
    customData: { errorNumber, userId },
    tags: [productAcronym],
  }
  const headers = { 'Content-Type': 'application/json', 'X-ApiKey': key }
  fetch(url, { method: 'POST', headers, body: JSON.stringify(report) }).catch(() => {
    console.warn('The crash report could not be sent.')
  })
}
