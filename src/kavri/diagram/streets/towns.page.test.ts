import { expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { openTestDrawing, storedText } from '../drawing.testing'
import { staleRecord } from './keptNet.testing'
import { drawStreets, joinAll, moveStreet, picture } from './layouts.testing'
import { paintedFaults } from './painted.testing'
import { randomTown } from './towns.testing'

/** VITE_TOWN_SEEDS=500 makes a long run of it. */
const SEEDS = Number(import.meta.env.VITE_TOWN_SEEDS ?? 20)

test.each(Array.from({ length: SEEDS }, (_, seed) => seed + 1))('random town %i', (seed) => {
  openTestDrawing()
  const lines = randomTown(seed)
  const town = lines.join('\n')
  const streets = drawStreets(...lines)
  expect(paintedFaults(), town).toEqual([])

  const before = storedText()
  moveStreet(streets[seed % streets.length].getId(), 96, -60)
  expect(staleRecord(), town).toBeUndefined()
  kavri.transactor.transactionUndo()
  expect([staleRecord(), storedText()], town).toEqual([undefined, before])
  kavri.transactor.transactionRedo()
  const moved = picture()
  joinAll()
  expect(picture(), `joined anew: ${town}`).toEqual(moved)
})
