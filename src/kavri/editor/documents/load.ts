import { LoadDiagram } from '../../command/LoadDiagram'
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { type OnError, reporting } from '../../service/failures'
import { Topic, TransactionType } from '../../tenum'
import { publish } from '../../topic'
import { createError, isNonEmptyString } from '../../utility/Utility'
import { convertLegacyDiagram, isLegacyDiagram } from './legacyDiagram'

type Fail = (error: unknown) => void

/** When a diagram was asked for, and in place of which one. */
export interface LoadRequest {
  order: number
  generation: symbol
}

/** Another diagram was asked for since. The caller hears of it; for the user that is no failure. */
export class DiagramOvertaken extends Error {
  constructor() {
    super(nls.errorMessages.diagramOvertaken)
  }
}

/** `onSuccess` gets the document version that the diagram was stored with. A failed load changes nothing. */
export function load(text: string, onSuccess: (version: number) => void, onError?: OnError): void {
  withDiagramText(text, onError, (diagram, fail) => loadStored(diagram, onSuccess, fail))
}

/** The same as one step that can be undone. A file takes a while to read: it was asked for before that. */
export function loadWithTransaction(
  text: string,
  onSuccess: () => void,
  onError?: OnError,
  request?: LoadRequest,
): void {
  const run = (diagram: string, fail: Fail) => {
    const command = new LoadDiagram()
    const record = () => {
      kavri.transactor.run(TransactionType.loadDiagram, () => [command])
      onSuccess()
    }
    command.execute(loadStored, diagram, record, fail)
  }
  withDiagramText(text, onError, run, request)
}

let requests = 0
/** The request whose diagram came last, and that diagram. */
let answered: LoadRequest | undefined

export function requestLoad(): LoadRequest {
  return { order: ++requests, generation: kavri.diagramManager.generation }
}

/** What has replaced the drawing since was asked for later, unless it is the answer to an older request. */
function isOvertaken({ order, generation }: LoadRequest): boolean {
  const { generation: current } = kavri.diagramManager
  const isOlder = answered?.generation === current && answered.order < order
  return current !== generation && !isOlder
}

/** To convert an older diagram takes a while. */
function withDiagramText(
  text: unknown,
  onError: OnError | undefined,
  use: (diagram: string, fail: Fail) => void,
  request = requestLoad(),
): void {
  const fail = reporting(onError)
  const unlessOvertaken =
    <Answer>(goOn: (answer: Answer) => void) =>
    (answer: Answer) => {
      if (isOvertaken(request)) onError?.(new DiagramOvertaken())
      else goOn(answer)
    }
  const begin = (diagram: string) => {
    // A drag that went on would take hold of whichever new shape has the same id.
    publish(Topic.terminateDraw)
    use(diagram, fail)
    answered = { order: request.order, generation: kavri.diagramManager.generation }
  }
  if (!isNonEmptyString(text)) fail(invalidDiagram())
  else if (isLegacyDiagram(text)) convertLegacyDiagram(text, unlessOvertaken(begin), unlessOvertaken(fail))
  else unlessOvertaken(begin)(text)
}

function loadStored(text: string, onLoaded: (version: number) => void, fail: Fail): void {
  const { diagramManager } = kavri
  const version = diagramManager.getDiagramVersion(text)
  const refusal = diagramManager.checkDiagramVersion(version)
  const isOld = Number(version) < diagramManager.documentVersion
  if (refusal) fail(refusal)
  else if (!diagramManager.diagramLoad(text, isOld)) fail(invalidDiagram())
  else {
    publish(Topic.showEmptyDiagramInfo, diagramManager.isDiagramEmpty())
    onLoaded(version!)
  }
}

function invalidDiagram(): Error {
  return createError(nls.errorMessages.diagramDataInvalid1060, 1060)
}
