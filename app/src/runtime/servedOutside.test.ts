import { once } from 'node:events'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { pipeline } from 'node:stream/promises'
import { setTimeout as wait } from 'node:timers/promises'
import { gzipSync } from 'node:zlib'
import { expect, onTestFinished, test } from 'vitest'
import { OUTSIDE_MARK, outsidePath } from './outside'
import type { PageResponse } from './routes'
import { askOutside } from './servedOutside'

const MEGABYTE = 2 ** 20

/** As a page does that shows a map. */
function ask(service: Server, signal?: AbortSignal): Promise<PageResponse> {
  const address = `http://127.0.0.1:${(service.address() as AddressInfo).port}/tile.png`
  const url = new URL(outsidePath(address), 'http://program')
  const request = { method: 'GET', url, body: Buffer.alloc(0), signal }
  return askOutside(request, { [OUTSIDE_MARK]: 'true' }, 'Program/1.0')
}

test.each([
  ['a picture', 3, 200],
  ['a little that becomes more than the computer holds', Number.POSITIVE_INFINITY, 502],
])('a map service sends %s', async (_, megabytes, status) => {
  const piece = gzipSync(Buffer.alloc(MEGABYTE))
  function* pack() {
    for (let sent = 0; sent < megabytes; sent++) yield piece
  }
  const ends: string[] = []
  const service = createServer((_, response) => {
    response.writeHead(200, { 'content-type': 'image/png', 'content-encoding': 'gzip' })
    pipeline(pack, response).then(
      () => ends.push('all was taken'),
      () => ends.push('given up'),
    )
  })
  await once(service.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void service.close())
  const answer = await ask(service)
  expect(answer.status).toBe(status)
  if (status === 200) expect(answer.body).toHaveLength(megabytes * MEGABYTE)
  await expect.poll(() => ends).toEqual([status === 200 ? 'all was taken' : 'given up'])
})

test('what pages have not taken yet of a map keeps the rest from filling the memory', async () => {
  const service = createServer((_, response) => {
    response.writeHead(200, { 'cache-control': 'no-store' }).end('picture')
  })
  await once(service.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void service.close())
  const pictures = Array.from({ length: 20 }, () => {
    const taken = new AbortController()
    const picture = { taken, isAnswered: false, answer: ask(service, taken.signal) }
    picture.answer.then(() => (picture.isAnswered = true))
    return picture
  })
  const findAnswered = () => pictures.filter(({ isAnswered }) => isAnswered)
  await expect.poll(() => findAnswered().length).toBe(6)
  await wait(300)
  const answered = findAnswered()
  expect(answered).toHaveLength(6)
  const [first, ...waiting] = pictures.filter((picture) => !answered.includes(picture))
  // Whoever moves on in the map gives up what he has waited for.
  for (const { taken } of waiting) taken.abort()
  const take = async ({ taken, answer }: (typeof pictures)[number]) => {
    const { status } = await answer
    taken.abort()
    return status
  }
  expect(new Set(await Promise.all([...answered, first!].map(take)))).toEqual(new Set([200]))
  expect((await ask(service, new AbortController().signal)).status).toBe(200)
})
