import { expect, test } from 'vitest'
import { Channel } from './Channel'

test.each([
  ['from there', location.origin, 1],
  ['that was led elsewhere', 'https://editor.example', 0],
])('of a frame %s, calls are answered or not', async (_, editorOrigin, answered) => {
  document.body.innerHTML = '<iframe></iframe>'
  const frame = document.querySelector('iframe')!
  let calls = 0
  new Channel(() => frame.contentWindow, editorOrigin, 'frame-1').bind('erase', () => calls++)
  const arrived = new Promise((resolve) => window.addEventListener('message', resolve, { once: true }))
  frame.srcdoc = `<script>parent.postMessage({ scope: 'frame-1', method: 'erase' }, '*')</script>`
  await arrived
  expect(calls).toBe(answered)
})
