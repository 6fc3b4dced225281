import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { EditorState } from '../EditorState'
import { drag, openTestEditor } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { addBuilding } from '../shape/structure/samples.testing'
import '../theme/kavri.css'

beforeEach(async () => void (await openTestEditor()))

function stopTime(): void {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
}

/** The lengths that the button covers where it comes to stand. */
function hidden(): (string | null)[] {
  vi.advanceTimersByTime(100)
  const button = document.querySelector('.kvrActionBtn')!.getBoundingClientRect()
  const lengths = [...document.querySelectorAll('#kvr-host text')].filter((text) => text.checkVisibility())
  expect([button.width > 20, lengths.length > 0]).toEqual([true, true])
  const isCovered = (text: Element) => {
    const { left, right, top, bottom } = text.getBoundingClientRect()
    return left < button.right && right > button.left && top < button.bottom && bottom > button.top
  }
  return lengths.filter(isCovered).map((text) => text.textContent)
}

test.each([
  ['an L', '0,0 480,0 480,300 180,300 180,200 0,200 0,0'],
  ['a U', '0,0 600,0 600,400 400,400 400,150 200,150 200,400 0,400 0,0'],
  ['a hut', '0,0 100,0 100,80 0,80 0,0'],
])('the button hides no length of a building like %s, however that is turned', (_, corners) => {
  kavri.diagramManager.setActiveLayer('structures')
  stopTime()
  kavri.diagramManager.shapeSelectById(addBuilding(corners).getId())
  for (let turn = 0; turn < 360; turn += 15) {
    expect(hidden(), `turned by ${turn}°`).toEqual([])
    EditorState.executeCommand('rotate', 15)
  }
})

test('nor the distance between two shapes that are selected, or of the line that tells it', async () => {
  for (const [tool, from, to] of [
    ['rect', [200, 280], [240, 320]],
    ['rect', [560, 280], [600, 320]],
    ['dimensionLine', [240, 300], [560, 300]],
  ] as const) {
    EditorState.executeCommand(`draw_${tool}`)
    await drag([from, [300, 301], to])
  }
  stopTime()
  const [left, right, line] = kavri.diagramManager.getLayer('base')!.querySelectorAll(':scope > [id]')
  for (const selected of [[left, right], [line], [right]]) {
    kavri.diagramManager.shapesSelect(selected.map((shape) => shape!.id))
    expect(hidden()).toEqual([])
  }
})
