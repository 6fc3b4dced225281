import type { PageRequest, PageResponse, Routes } from '../runtime/routes'
import type { ShellWindow } from '../runtime/shellWindow'
import { ipcChannels, type RemoteFunctions } from './remoteFunctions'

type Name = keyof RemoteFunctions
type Arguments<N extends Name> = Parameters<RemoteFunctions[N]>
type Result<N extends Name> = ReturnType<RemoteFunctions[N]> | Promise<ReturnType<RemoteFunctions[N]>>

/** One test for each argument: pages may hand over anything. */
export type Checks<A extends unknown[]> = {
  [K in keyof A]-?: (value: unknown) => value is A[K]
}

interface Entry {
  checks: ((value: unknown) => boolean)[]
  run: (window: ShellWindow, values: unknown[]) => unknown
}

const registry = new Map<string, Entry>()

/** Offers a function to pages. */
export function remoteFunction<N extends Name>(
  name: N,
  checks: Checks<Arguments<N>>,
  f: (...values: Arguments<N>) => Result<N>,
): void {
  register(name, checks, (_window, values) => f(...(values as Arguments<N>)))
}

/** Offers a function that works on the window of the page that calls it. */
export function windowFunction<N extends Name>(
  name: N,
  checks: Checks<Arguments<N>>,
  f: (window: ShellWindow, ...values: Arguments<N>) => Result<N>,
): void {
  register(name, checks, (window, values) => f(window, ...(values as Arguments<N>)))
}

function register(name: string, checks: unknown, run: Entry['run']): void {
  if (registry.has(name)) throw new Error(`Remote function ${name} is already registered.`)
  registry.set(name, { checks: checks as Entry['checks'], run })
}

/** Both channels carry the function's name and its arguments. */
export function answerRemoteCalls(routes: Routes): void {
  for (const channel of Object.values(ipcChannels)) routes.add(channel, answer)
}

async function answer({ method, body, window }: PageRequest): Promise<PageResponse> {
  if (method !== 'POST' || !window) return { status: 403 }
  const request: unknown = JSON.parse(body.toString() || '[]')
  const result = await callRemoteFunction(window, Array.isArray(request) ? request : [])
  return { type: 'application/json', body: JSON.stringify(result) ?? '' }
}

async function callRemoteFunction(window: ShellWindow, [name, ...values]: unknown[]): Promise<unknown> {
  if (!name) throw new Error('No function name in remote function request.')
  const entry = registry.get(`${name}`)
  if (!entry) throw new Error(`Invalid remote function name '${name}' in remote function request.`)
  const valid = values.length <= entry.checks.length && entry.checks.every((check, at) => check(values[at]))
  if (!valid) throw new Error(`Invalid arguments for remote function '${name}'.`)
  return entry.run(window, values)
}
