import { expect, test } from 'vitest'
import { recompute } from './recompute'
import { netOf } from './testNet'

test('two streets that cross', () => {
  const net = netOf('M0,0L2000,0', 'M1000,-1000L1000,1000')
  const plan = recompute(net, {})
  console.log(
    JSON.stringify(
      plan.curbReturns.added.map((c) => [
        c.apex,
        c.curve,
        c.stripes.map((s) => [s.apexOffset, s.setbackOffset]),
      ]),
      null,
      0,
    ),
  )
  for (const s of plan.streets) console.log(JSON.stringify({ areas: s.areas, stripes: s.stripes }, null, 1))
  expect(plan.curbReturns.added.length).toBe(4)
})
