import { beforeAll, expect, test } from 'vitest'
import { FakeWindow } from '../../test/fakeWindow.testing'
import type { PageRequest, Route, Routes } from '../runtime/routes'
import { answerRemoteCalls, remoteFunction, windowFunction } from './remote'

const window = new FakeWindow({ path: '', bounds: { width: 300, height: 200 } })
const isText = (value: unknown): value is string => typeof value === 'string'
const isNumber = (value: unknown): value is number => typeof value === 'number'

let route: Route
const call = async (body: string, from: Partial<PageRequest> = { window }) =>
  route({ method: 'POST', url: new URL('https://host/'), body: Buffer.from(body), ...from })

beforeAll(() => {
  answerRemoteCalls({ add: (_: string, added: Route) => (route = added) } as unknown as Routes)
  remoteFunction('openExternal', [isText], () => Promise.reject(new Error('no')))
  remoteFunction('getLogTail', [isNumber], (lines) => 'x'.repeat(lines))
  windowFunction('setSize', [isNumber, isNumber], (target, width, height) =>
    target.setBounds({ width, height }),
  )
})

test('a page gets the result, and a window function works on its own window', async () => {
  expect(await call('["getLogTail",3]')).toMatchObject({ body: '"xxx"' })
  await call('["setSize",400,300]')
  expect(window.bounds).toMatchObject({ width: 400, height: 300 })
})

test.each([
  ['', 'No function name in remote function request.'],
  ['["none"]', "Invalid remote function name 'none' in remote function request."],
  ['["toString"]', "Invalid remote function name 'toString' in remote function request."],
  ['["getLogTail","3"]', "Invalid arguments for remote function 'getLogTail'."],
  ['["getLogTail",3,4]', "Invalid arguments for remote function 'getLogTail'."],
  ['["getLogTail"]', "Invalid arguments for remote function 'getLogTail'."],
  ['["openExternal","x"]', 'no'],
])('%s is refused', async (body, message) => {
  await expect(call(body)).rejects.toThrow(message)
})

test('only pages of the program may call', async () => {
  expect(await call('["getLogTail",3]', {})).toEqual({ status: 403 })
  expect(await call('["getLogTail",3]', { window, method: 'GET' })).toEqual({ status: 403 })
})

test('a name is taken once', () => {
  expect(() => remoteFunction('getLogTail', [isNumber], () => '')).toThrow('already registered')
})
