import { afterEach, beforeEach, expect, test } from 'vitest'
import { DropTarget, dragManager, ItemSource } from './index'

const heard: string[] = []
let source: ItemSource
const pointer = (type: string, id: string, x = 50, y = 50) =>
  document
    .getElementById(id)!
    .dispatchEvent(new PointerEvent(type, { bubbles: true, clientX: x, clientY: y, button: 0 }))

function target(id: string, accept: string[]): DropTarget {
  const made = new DropTarget(document.getElementById(id)!, accept)
  made.onDraggingOver = () => heard.push(`over ${id}`)
  made.onDraggingOut = () => heard.push(`out ${id}`)
  made.onDrop = (_, nodes) => heard.push(`${nodes[0]!.id} on ${id}`)
  return made
}

beforeEach(() => {
  document.body.innerHTML = `
    <div id="list"><div id="car"><b id="picture">car</b></div><div id="wall">wall</div></div>
    <div id="editor"><svg><g id="street"><rect id="lane" width="9" height="9"/></g><g id="house"/></svg></div>`
  source = new ItemSource(document.getElementById('list')!, (pressed) => pressed.closest('#list > div'))
  source.setItem(document.getElementById('car')!, { type: ['symbol'] })
  source.setItem(document.getElementById('wall')!, { type: ['structureCmd'] })
  target('editor', ['symbol'])
  target('street', ['symbol', 'stripeCmd'])
  target('house', ['structureCmd'])
})

afterEach(() => {
  source.destroy()
  heard.length = 0
  document.body.innerHTML = ''
})

test('the innermost target that takes the item is over, and gets the drop', () => {
  pointer('pointerdown', 'picture')
  pointer('pointermove', 'editor', 51)
  expect(dragManager.dragging).toBeUndefined()
  pointer('pointermove', 'editor', 90)
  pointer('pointermove', 'lane', 95)
  pointer('pointermove', 'house', 95)
  pointer('pointermove', 'street', 95)
  pointer('pointerup', 'street', 95)
  expect(heard).toEqual([
    'over editor',
    'out editor',
    'over street',
    'out street',
    'over editor',
    'out editor',
    'over street',
    'car on street',
  ])
  expect(document.querySelector('.kvr-ui-avatar')).toBeNull()
})

test('on a busy page the release may be heard of right after the start, and drops the item, too', () => {
  pointer('pointerdown', 'wall')
  pointer('pointermove', 'list', 90)
  pointer('pointerup', 'house', 90)
  expect(heard).toEqual(['over house', 'wall on house'])
})

test('where nothing takes the item, and on Escape, the drag is cancelled', () => {
  const cancelled = dragManager.cancelled.add(() => heard.push('cancelled'))
  pointer('pointerdown', 'wall')
  pointer('pointermove', 'editor', 90)
  pointer('pointerup', 'editor', 90)
  pointer('pointerdown', 'wall')
  pointer('pointermove', 'house', 90)
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  pointer('pointerup', 'house', 90)
  cancelled.remove()
  expect(heard).toEqual(['cancelled', 'over house', 'out house', 'cancelled'])
})
