/** Addresses carry session tokens and user ids in their query: logs and reports go without it. */
export function withoutQueries(text: string): string {
  return text.replace(
    /(\b[a-z][a-z\d+.-]*:\/\/[^\s?#'")]*)[?#][^\s'")]*?((?::\d+){0,2})(?=[\s'"),]|$)/gi,
    '$1$2',
  )
}

interface Frame {
  name: string
  address: string
  line: string
  column: string
}

/** "at name (address:line:column)", or "name@address:line:column". */
function parseFrame(text: string): Frame | undefined {
  const parts =
    /^\s*at (?:(.+?) \()?(.+?):(\d+):(\d+)\)?$/.exec(text) ?? /^(.*?)@(.+?):(\d+):(\d+)$/.exec(text)
  if (!parts) return undefined
  const [, name, address = '', line = '', column = ''] = parts
  return { name: name || '[anonymous]', address, line, column }
}

/** The error's message and where it came from, line by line; nothing when the stack can't be read. */
export function describeStack(error: Error): string | undefined {
  const frames = withoutQueries(error.stack ?? '')
    .split('\n')
    .flatMap((line) => parseFrame(line) ?? [])
  if (!frames.length) return undefined
  const lines = frames.map(
    ({ name, address, line, column }) => `  at ${name} line ${line}, column ${column} ${address}\n`,
  )
  return `  ${withoutQueries(error.message)}\n${lines.join('')}`
}
