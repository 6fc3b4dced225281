import { closeSync, fstatSync, openSync, readSync } from 'node:fs'

const BLOCK = 65_536

/** The last lines of a file, read from its end, so that its size doesn't matter. */
export function readLastLines(path: string, count: number): string {
  const file = openSync(path, 'r')
  try {
    let start = fstatSync(file).size
    let data = Buffer.alloc(0)
    let lineEnds = 0
    while (start > 0 && lineEnds <= count) {
      const block = Buffer.alloc(Math.min(BLOCK, start))
      start -= block.length
      readSync(file, block, 0, block.length, start)
      lineEnds += block.filter((byte) => byte === 10).length
      data = Buffer.concat([block, data])
    }
    const lines = data
      .toString()
      .replace(/\r?\n$/, '')
      .split(/\r?\n/)
    return lines.slice(-count).join('\n')
  } finally {
    closeSync(file)
  }
}
