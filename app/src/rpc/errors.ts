export const jsonRpcErr = {
  boundary: { code: -32000, message: 'Message Boundary Error' },
  except: { code: -32001, message: 'Exception' },
  parms: { code: -32600, message: 'Invalid Request' },
  method: { code: -32601, message: 'Method Not Implemented' },
  parse: { code: -32700, message: 'Parse error' },
} as const

export interface RpcError {
  code: number
  message: string
  more?: unknown
}

/** A failure whose reply is settled already. Whatever else a method throws is an exception. */
export class Refusal {
  constructor(readonly error: RpcError = jsonRpcErr.parms) {}
}

/** What the host is told of a failure. */
export function toRpcError(failure: unknown): RpcError {
  if (failure instanceof Refusal) return failure.error
  if (failure instanceof Error) return composeRpcException(failure)
  return { ...jsonRpcErr.parms, more: typeof failure === 'string' ? { message: failure } : failure }
}

function composeRpcException(error: Error & { code?: unknown; kavriErrNbr?: number }): RpcError {
  const { code, message, stack, kavriErrNbr } = error
  return {
    ...jsonRpcErr.except,
    more: { code, message, stack, logOnly: false, kavriErrNbr: kavriErrNbr || undefined },
  }
}

/** A record as the log shows it, with the lines of its stack. */
export function forLog(record: object): string {
  return JSON.stringify(record, null, 3).replaceAll('\\n', '\r\n')
}
