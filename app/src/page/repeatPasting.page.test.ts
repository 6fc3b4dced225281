/*
 * Checks in a real DOM that paste requests are repeated once the clipboard turns out to hold
 * something new. The window listeners are registered once for all tests, so the tests steer the
 * answer through the shared isNews and count the questions in looks. hear() sends an event to a
 * fresh element and lists what arrives there, the original first and then its repetitions.
 */
import { expect, test, vi } from 'vitest'
import { repeatPasting } from './repeatPasting'

let isNews = true
let looks = 0
repeatPasting(async () => {
  looks++
  return isNews
})

/** What is asked for now gets its answer only after a while. */
const beSlow = () => vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 2000)

const paste = () => new KeyboardEvent('keydown', { key: 'v', ctrlKey: true, bubbles: true, cancelable: true })
const press = (button = 2) => new PointerEvent('contextmenu', { button, bubbles: true, cancelable: true })

/** What is heard of a key or press, in a place that takes it or leaves it to the browser. */
async function hear(event: Event, isTaken = true): Promise<string[]> {
  const place = document.body.appendChild(document.createElement('div'))
  const heard: string[] = []
  for (const type of ['keydown', 'pointerdown', 'contextmenu', 'pointerup'])
    place.addEventListener(type, (one) => {
      heard.push(type)
      // This is how an editor takes an event; without it the request counts as meant for a text
      // and is not repeated.
      if (isTaken) one.preventDefault()
    })
  place.dispatchEvent(event)
  // The repetitions follow only after the awaited look, so the element must stay until a timer has
  // let those promises finish.
  await new Promise((resolve) => setTimeout(resolve))
  place.remove()
  return heard
}

test('who asks for pasting is heard again once there is something, unless it is meant for a text', async () => {
  expect(await hear(paste())).toEqual(['keydown', 'keydown'])
  // One event is sent, then the three that a press of button 2 is repeated as: 1 + 3 = 4.
  expect(await hear(press())).toEqual(['contextmenu', 'pointerdown', 'contextmenu', 'pointerup'])
  expect(await hear(press(0)), 'the menu key').toEqual(['contextmenu', 'contextmenu'])
  expect(await hear(paste(), false)).toEqual(['keydown'])
  expect(await hear(new KeyboardEvent('keydown', { key: 'v' }))).toEqual(['keydown'])
  const slowness = beSlow()
  // The event keeps its real time stamp while the clock reads 2000 ms more, which is beyond the
  // limit of 1000.
  expect(await hear(paste()), 'nobody expects it any more').toEqual(['keydown'])
  slowness.mockRestore()
  isNews = false
  expect(await hear(paste())).toEqual(['keydown'])
})

test.each([
  ['was off pastes, too', true, false, 1],
  ['was off does nothing when nobody expects it any more', true, true, 0],
  ['is on is pressed only once', false, false, 0],
])('the button that %s', async (_, disabled, isSlow, expected) => {
  isNews = true
  const button = document.body.appendChild(document.createElement('button'))
  Object.assign(button, { id: 'kvr-tbar-paste', disabled })
  let pressed = 0
  button.addEventListener('click', () => pressed++)
  looks = 0
  button.dispatchEvent(new PointerEvent('pointerover', { bubbles: true }))
  // The look starts within dispatchEvent, so it is counted without waiting.
  expect(looks, 'it may be on before it is pressed').toBe(1)
  // Made before the clock is moved, so that the slow case sees it as about 2000 ms old.
  const press = new PointerEvent('pointerup', { bubbles: true })
  if (isSlow) beSlow()
  button.dispatchEvent(press)
  // The listener has read the state during the dispatch; by its click the button must be on, since
  // click() does nothing on a disabled one.
  button.disabled = false
  await new Promise((resolve) => setTimeout(resolve))
  vi.restoreAllMocks()
  button.remove()
  expect(pressed).toBe(expected)
})
