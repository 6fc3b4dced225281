import { execFile } from 'node:child_process'
import { readFileSync } from 'node:fs'
import type { Socket } from 'node:net'
import { promisify } from 'node:util'

/** How Linux lists connections, and how it writes the addresses at which the program listens. */
const LISTS = [
  { path: '/proc/self/net/tcp', address: '127.0.0.1', written: '0100007F' },
  { path: '/proc/self/net/tcp6', address: '::1', written: '00000000000000000000000001000000' },
]

/**
 * Where the program doesn't know at once whose they are, others could hold as many as it may open files. With fewer they
 * would drive the browser out before it has asked.
 */
const MOST_UNKNOWN = 1000

const toHex = (port = 0) => port.toString(16).toUpperCase().padStart(4, '0')

/** One of the lists is missing where the system has only one kind of addresses. */
function read(path: string): string {
  try {
    return readFileSync(path, 'latin1')
  } catch {
    return ''
  }
}

/**
 * The other ends of this port's connections that the user's own programs hold open, as address and port. What somebody has
 * closed belongs to the administrator.
 */
function findOwnEnds(port: number): Set<string> {
  const ends = LISTS.flatMap(({ path, address, written }) => {
    const own = `${written}:(\\w+) ${written}:${toHex(port)} 01 (?:\\S+ +){3}${process.getuid!()} `
    return [...read(path).matchAll(new RegExp(own, 'g'))].map(([, end]) => `${address} ${end}`)
  })
  return new Set(ends)
}

const withPort = (address = '', port = 0) => `${address.includes(':') ? `[${address}]` : address}:${port}`

const ask = promisify(execFile)
let lastList = Promise.resolve('')
let nextList: Promise<string> | undefined

/** The connections of the user's own programs, looked up after the call: one tool at a time does it for all who ask. */
function listOwn(): Promise<string> {
  nextList ??= lastList.then(async () => {
    nextList = undefined
    const options = ['-nP', '-a', `-u${process.getuid!()}`, '-iTCP', '-Fn']
    const { stdout } = await ask('/usr/sbin/lsof', options).catch(() => ({ stdout: '' }))
    return stdout
  })
  lastList = nextList
  return nextList
}

/**
 * Others can read the command lines of this user's programs, and so where a new window begins. Under Linux they aren't
 * heard at all; Windows shows them none; here a tool lists the connections of the user's own programs.
 */
export async function isFromSameUser(socket: Socket): Promise<boolean> {
  if (process.platform !== 'darwin') return true
  const { remoteAddress, remotePort, localAddress, localPort } = socket
  const ends = `n${withPort(remoteAddress, remotePort)}->${withPort(localAddress, localPort)}`
  return (await listOwn()).split('\n').includes(ends)
}

/** @returns which of the port's visitors have to go: other users' connections, else the oldest of too many */
export function chooseLeaving(sockets: Socket[], port: number): Socket[] {
  if (process.platform !== 'linux') return sockets.slice(0, -MOST_UNKNOWN)
  const own = findOwnEnds(port)
  // A connection that is lost has no other end any more: somebody else may have the same port by now.
  return sockets.filter(({ remoteAddress, remotePort }) => !own.has(`${remoteAddress} ${toHex(remotePort)}`))
}
