import type { RpcError } from '../rpc/errors'

/** Characters. The pipe to the browser slows down with long messages, and very long ones end it. */
export const PIECE = 2_000_000
export const MOST_MEGABYTES = 150

export const tooLarge = () => new Error(`Texts and files of more than ${MOST_MEGABYTES} MB are refused.`)

/** How a call ended in the page. A thrown error would lose its number and its stack on the way. */
export type Outcome = { result?: unknown } | { error: RpcError }

/** A piece of an outcome's JSON text. */
export interface OutcomePiece {
  text: string
  isLast: boolean
}
