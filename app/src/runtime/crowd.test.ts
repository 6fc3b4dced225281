import { once } from 'node:events'
import { connect } from 'node:net'
import { expect, test, vi } from 'vitest'
import { PageServer } from './pageServer'

const peers = vi.hoisted(() => ({ isFromSameUser: vi.fn<() => Promise<boolean>>() }))

/** As on systems where it takes a moment to find out whose a connection is. */
vi.mock('./peers', () => ({
  ...peers,
  chooseLeaving: (visitors: unknown[]) => visitors.slice(0, -1),
}))

test.each([
  ['the user is served, however many others come meanwhile', true],
  ['nobody else is, not even when he asks twice', false],
])('while it is looked up whose a connection is, %s', async (_, isOwn) => {
  const server = await PageServer.open()
  const { host, port } = new URL(server.add('window', { answer: async () => ({ body: 'secret' }) }))
  const visit = async () => {
    const visitor = connect(Number(port), '127.0.0.1').on('error', () => {})
    await once(visitor, 'connect')
    return visitor
  }
  peers.isFromSameUser.mockReset().mockImplementation(async () => {
    for (let others = 0; others < 5; others++) await visit()
    await new Promise((resolve) => setTimeout(resolve, 100))
    return isOwn
  })
  const visitor = await visit()
  let heard = ''
  visitor.on('data', (data) => (heard += data))
  visitor.write(`GET / HTTP/1.1\r\nHost: ${host}\r\nSec-Fetch-Site: same-origin\r\n\r\n`.repeat(2))
  await expect.poll(() => heard).toContain(isOwn ? 'secret' : '403')
  expect(heard.includes('secret')).toBe(isOwn)
  expect(peers.isFromSameUser).toHaveBeenCalledOnce()
})
