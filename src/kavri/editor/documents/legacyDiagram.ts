import { nls } from '../../nls'
import { ComputeService } from '../../service/ComputeService'
import { toError } from '../../service/failures'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { isNonEmptyString } from '../../utility/Utility'

/** The start of a compound document, as Base64. */
const COMPOUND_DOCUMENT = '0M8R4KGxGu'

/** Older diagrams are binary files; data addresses hold them too. */
export function isLegacyDiagram(text: string): boolean {
  return (
    text.startsWith(COMPOUND_DOCUMENT) ||
    text.startsWith('data:') ||
    ['FEDFEE', 'DFDFFE'].includes(text.slice(2, 8))
  )
}

/** Has the host or the service convert it, while the editor is covered. */
export function convertLegacyDiagram(
  text: string,
  onConverted: (diagramText: string) => void,
  onError: (error: Error) => void,
): void {
  publish(Topic.editorOperationInProgress)
  const finish = () => publish(Topic.editorOperationComplete)
  const fail = (failure: unknown) => onError(describe(toError(failure)))
  try {
    ComputeService.convertLegacyDiagram(text, onConverted, fail, finish)
  } catch (error) {
    finish()
    fail(error)
  }
}

/** `errorNumber` is the status of the web request, when there was one; 0 is no response. */
function describe(error: Error & { errorNumber?: number }): Error {
  const summary = nls.errorMessages.diagramLoadError1010
  if (error.errorNumber === 400) error.message = summary
  else if (error.errorNumber !== 0)
    error.message = isNonEmptyString(error.message) ? `${summary} ${error.message}` : summary
  return Object.assign(error, { kavriErrNbr: 1010 })
}
