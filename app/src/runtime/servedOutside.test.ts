import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { pipeline } from 'node:stream/promises'
import { gzipSync } from 'node:zlib'
import { expect, onTestFinished, test } from 'vitest'
import { OUTSIDE_MARK, outsidePath } from './outside'
import { askOutside } from './servedOutside'

const MEGABYTE = 2 ** 20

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
  const address = `http://127.0.0.1:${(service.address() as AddressInfo).port}/tile.png`
  const request = {
    method: 'GET',
    url: new URL(outsidePath(address), 'http://program'),
    body: Buffer.alloc(0),
  }
  const answer = await askOutside(request, { [OUTSIDE_MARK]: 'true' }, 'Program/1.0')
  expect(answer.status).toBe(status)
  if (status === 200) expect(answer.body).toHaveLength(megabytes * MEGABYTE)
  await expect.poll(() => ends).toEqual([status === 200 ? 'all was taken' : 'given up'])
})
