import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { display, runWithPages } from './program.testing'

async function searchTowTruck(editor: Page) {
  await editor.getByRole('button', { name: 'Symbols' }).click()
  await editor.getByRole('searchbox').fill('tow truck')
  const first = editor.locator('.symbol-thumb').first()
  await first.getByAltText('Tow Truck', { exact: true }).waitFor()
  return first
}

test.skipIf(!display)('a favorite keeps its gold frame over a restart', async () => {
  const { program, editor } = await runWithPages()
  await (await searchTowTruck(editor)).getByRole('button').click()
  await editor.getByText('Make Favorite').click()
  program.child.kill('SIGTERM')
  expect(await program.code).toBe(0)

  const picture = (await searchTowTruck((await runWithPages()).editor)).locator('.symbol-thumb-svg')
  expect(await picture.evaluate((frame) => getComputedStyle(frame).borderColor)).toBe('rgb(255, 215, 0)')
})
