import { expect, test } from 'vitest'
import { makeResponse } from './outside'

test.each([
  [200, 200, 'map'],
  [205, 205, ''],
  [304, 304, ''],
  [404, 404, 'map'],
  [999, 502, 'map'],
])('a service that answers with status %d leaves nobody waiting', async (given, status, content) => {
  const response = makeResponse(given, 'text/plain', 'map')
  expect([response.status, await response.text()]).toEqual([status, content])
})
