import { spawn } from 'node:child_process'
import { dirname } from 'node:path'
import { log } from './log'

/** Opens a web page in the system's browser. */
export function openExternal(address: string): void {
  const url = new URL(address)
  if (url.protocol !== 'https:' && url.protocol !== 'http:' && url.protocol !== 'mailto:')
    throw new Error('Only web pages can be opened.')
  if (process.platform === 'win32') start('rundll32', ['url.dll,FileProtocolHandler', url.href])
  else start(process.platform === 'darwin' ? 'open' : 'xdg-open', [url.href])
}

/** Shows the file in the system's file manager, selected where the system can do that. */
export function showInFolder(path: string): void {
  if (process.platform === 'win32') start('explorer', ['/select,', path])
  else if (process.platform === 'darwin') start('open', ['-R', path])
  else start('xdg-open', [dirname(path)])
}

function start(command: string, args: string[]): void {
  spawn(command, args, { stdio: 'ignore', detached: true }).on('error', log.error).unref()
}
