/**
 * Pairs HTTP status codes with errors that carry them: a handler throws what one of the makers
 * returns, and whoever catches the `HttpError` takes the reply's status from it.
 */
export const status = Object.freeze({
  SUCCESS: 200,
  BAD_REQUEST: 400,
  FORBIDDEN: 403,
  NOT_FOUND: 404,
  METHOD_NOT_ALLOWED: 405,
  CONFLICT: 409,
  PRECONDITION_FAILED: 412,
  INTERNAL_SERVER_ERROR: 500,
})

export class HttpError extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message)
  }
}

/**
 * An empty message gives way to the default too: `badRequest('')` is a 400 with 'Bad Request'.
 */
const maker = (code: number, defaultMessage: string) => (message?: string) =>
  new HttpError(code, message || defaultMessage)

export const badRequest = maker(status.BAD_REQUEST, 'Bad Request')
export const forbidden = maker(status.FORBIDDEN, 'Forbidden')
export const notFound = maker(status.NOT_FOUND, 'Not Found')
export const methodNotAllowed = maker(status.METHOD_NOT_ALLOWED, 'Method Not Allowed')
export const conflict = maker(status.CONFLICT, 'Conflict')
export const preconditionFailed = maker(status.PRECONDITION_FAILED, 'Precondition Failed')
export const internalServerError = maker(status.INTERNAL_SERVER_ERROR, 'Internal Server Error')
