import { expect, test } from 'vitest'
import { repeatPasting } from './repeatPasting'

let isNews = true
repeatPasting(async () => isNews)

const paste = () => new KeyboardEvent('keydown', { key: 'v', ctrlKey: true, bubbles: true, cancelable: true })
const press = () => new PointerEvent('contextmenu', { button: 2, bubbles: true, cancelable: true })

/** What is heard of a key or press, in a place that takes it or leaves it to the browser. */
async function hear(event: Event, isTaken = true): Promise<string[]> {
  const place = document.body.appendChild(document.createElement('div'))
  const heard: string[] = []
  for (const type of ['keydown', 'pointerdown', 'contextmenu', 'pointerup'])
    place.addEventListener(type, (one) => {
      heard.push(type)
      if (isTaken) one.preventDefault()
    })
  place.dispatchEvent(event)
  await new Promise((resolve) => setTimeout(resolve))
  place.remove()
  return heard
}

test('who asks for pasting is heard again once there is something, unless it is meant for a text', async () => {
  expect(await hear(paste())).toEqual(['keydown', 'keydown'])
  expect(await hear(press())).toEqual(['contextmenu', 'pointerdown', 'contextmenu', 'pointerup'])
  expect(await hear(paste(), false)).toEqual(['keydown'])
  expect(await hear(new KeyboardEvent('keydown', { key: 'v' }))).toEqual(['keydown'])
  isNews = false
  expect(await hear(paste())).toEqual(['keydown'])
})

test('the button that was off pastes, too', async () => {
  isNews = true
  const button = document.body.appendChild(document.createElement('button'))
  Object.assign(button, { id: 'kvr-tbar-paste', disabled: true })
  let pressed = 0
  button.addEventListener('click', () => pressed++)
  button.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }))
  button.disabled = false
  await new Promise((resolve) => setTimeout(resolve))
  button.remove()
  expect(pressed).toBe(1)
})
