import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import { join } from 'node:path'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { home } from '../../test/settings.testing'
import { findUserPaper, readRegistry } from './userPaper'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
})

// What a print server said of a printer with A4.
const ANSWER =
  '\x01\x01\0\0\0\0\0\x01\x01G\0\x12attributes-charset\0\x05utf-8H\0\x1battributes-natural-language\0\x02en\x04B\0\x0cprinter-name\0\x06OfficeD\0\x0dmedia-default\0\x10iso_a4_210x297mm\x03'

/** Answers with this text, or never. */
async function startPrintServer(answer?: string): Promise<void> {
  const path = join(home, `printer${Math.random()}`)
  const server: Server = createServer((_request, response) => {
    if (answer !== undefined) response.end(answer, 'latin1')
  })
  await new Promise<void>((resolve) => server.listen(path, resolve))
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  vi.stubEnv('CUPS_SERVER', path)
  // On a busy machine it may be slow.
  if (answer !== undefined) vi.spyOn(AbortSignal, 'timeout').mockReturnValue(new AbortController().signal)
}

const isWindows = process.platform === 'win32'

test.skipIf(isWindows).each([
  ['the print server tells the paper of the default printer', 'Dest Other PageSize=Legal', 11.69],
  ["the user's own paper for it stands before that", 'Default Office/draft Duplex=None PageSize=Legal', 14],
])('%s', async (_, ownSettings, height) => {
  const folder = mkdtempSync(join(home, 'user'))
  mkdirSync(join(folder, '.cups'))
  writeFileSync(join(folder, '.cups/lpoptions'), `${ownSettings}\n`)
  vi.stubEnv('HOME', folder)
  await startPrintServer(ANSWER)
  expect((await findUserPaper()).size?.height).toBeCloseTo(height, 2)
})

test.skipIf(isWindows).each([
  ['that stands still', () => startPrintServer()],
  ['without a printer', () => startPrintServer(ANSWER.slice(0, 70))],
  ['that is away', () => vi.stubEnv('CUPS_SERVER', join(home, 'nothing'))],
  ['with a wrong name', () => vi.stubEnv('CUPS_SERVER', 'a b:c')],
])('with a print server %s the country is known', async (_, prepare) => {
  await prepare()
  vi.stubEnv('LC_ALL', '')
  vi.stubEnv('LC_PAPER', 'en_CA.UTF-8')
  const start = Date.now()
  expect(await findUserPaper()).toEqual({ locale: 'en-CA', size: undefined })
  expect(Date.now() - start).toBeLessThan(10_000)
})

/** A printer's settings with the number of its paper. */
function settings(paper: number): string {
  const bytes = Buffer.alloc(220)
  bytes.writeUInt16LE(paper, 78)
  return bytes.toString('hex').toUpperCase()
}

const device = (name: string) => `
HKEY_CURRENT_USER\\Software\\Microsoft\\Windows NT\\CurrentVersion\\Windows
    Device    REG_SZ    ${name},winspool,Ne01:
`
const own = `
HKEY_CURRENT_USER\\Printers\\DevModePerUser
    Front desk (2)    REG_BINARY    ${settings(1)}
`
const common = `
HKEY_LOCAL_MACHINE\\SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Back office
    Default DevMode    REG_BINARY    ${settings(5)}

HKEY_LOCAL_MACHINE\\SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Front desk (2)
    Default DevMode    REG_BINARY    ${settings(9)}

End of search: 2 match(es) found.
`

test.each([
  ['the user has chosen another paper for', device('Front desk (2)') + own + common, 11],
  ['has its common settings', device('Back office') + own + common, 14],
  ['is unknown', device('Cellar') + own + common, undefined],
  ['is missing', own + common, undefined],
])("on Windows, when the default printer %s, the paper's height is found", (_, registry, height) => {
  expect(readRegistry(registry.replaceAll('\n', '\r\n'))?.height).toBe(height)
})
