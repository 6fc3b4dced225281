/*
 * Tests the two places where users meet errors: the log kept in localStorage with its dialog, and
 * the toaster that shows messages published on topics. Configuration, storage and subscriptions
 * are shared by the whole page, so they are set up before each test and taken down after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { resetConfig } from '../config'
import { kavri } from '../kavri'
import { Topic } from '../tenum'
import '../theme/kavri.css'
import { publish, subscribe } from '../topic'
import { registry } from '../ui'
import { EditorMessaging } from './EditorMessaging'
import { ExceptionLog } from './ExceptionLog'

/**
 * Keeps expected errors out of the test output and counts them for the test of the switched-off
 * log.
 */
const complaint = vi.spyOn(console, 'error').mockImplementation(() => {})
const log = () => JSON.parse(localStorage.getItem('ruverrors') ?? 'null')
const shownLog = () => {
  ExceptionLog.showExceptions()
  return document.querySelector<HTMLTextAreaElement>('#kvr-exception-txt-area')!.value
}

// One test sets maxLogExceptions to 0; without the reset the later ones would log nothing.
beforeEach(() => {
  resetConfig()
  localStorage.clear()
  EditorMessaging.initialize()
})

// The dialog is registered under a fixed id, so it is destroyed before another test opens it.
afterEach(() => {
  EditorMessaging.reset()
  registry.byId('kavri-error-log-dialog')?.destroy()
})

// Of 30 errors 25 remain, numbers 6 to 30. Storage holds them oldest first, while the dialog turns
// the order round.
test('the log keeps the newest errors and shows them newest first', () => {
  for (let i = 1; i <= 30; i++) ExceptionLog.logException(new Error(`e${i}`), i, `summary ${i}`)
  expect(log().map((entry: { errorNumber: number }) => entry.errorNumber)).toEqual(
    Array.from({ length: 25 }, (_, i) => i + 6),
  )
  const text = shownLog()
  expect(text.indexOf('Number: 30')).toBeLessThan(text.indexOf('Number: 6\n'))
  expect(text).toMatch(/Is touch device: (yes|no)$/)
})

// Text that can't be parsed doesn't block logging: the next error replaces it and is the only
// entry.
test('a damaged log counts as empty, and an empty one says so', () => {
  expect(shownLog()).toBe('No exceptions to display!')
  localStorage.setItem('ruverrors', '{oops')
  expect(shownLog()).toBe('No exceptions to display!')
  ExceptionLog.logException(new Error('new'), 7)
  expect(log()).toHaveLength(1)
})

test('a switched-off log still writes to the console', () => {
  kavri.config.maxLogExceptions = 0
  complaint.mockClear()
  ExceptionLog.logException(new Error('only there'))
  expect([log(), complaint.mock.calls.length]).toEqual([null, 1])
})

// The message ends 245 pixels before the far edge of the drawing: 600 - 245 = 355 from left to
// right, and mirrored 200 + 245 = 445 from right to left.
test.each([
  ['ltr', [0, 600], [0, 355]],
  ['rtl', [200, 800], [445, 800]],
])('a message leaves the library and the buttons beside it free: %s', (direction, drawing, expected) => {
  document.documentElement.dir = direction
  const content = Object.assign(document.createElement('div'), { id: 'kavriContent' })
  content.style.cssText = `position: fixed; box-sizing: border-box; top: 90px; height: 500px; left: ${drawing[0]}px; width: 600px`
  document.body.append(content)
  publish(Topic.showExceptionMessage, 1310, 'Bad name', '')
  const { left, right, top } = document.querySelector('.kvr-ui-toaster-clip')!.getBoundingClientRect()
  content.remove()
  document.documentElement.dir = ''
  expect([left, right, top]).toEqual([...expected, 90])
})

// The tags in the text must appear literally and not as markup. The warning that follows reuses
// the one toaster and has no error number, so that element is gone.
test('a message shows its texts as they are, and the next one takes its place', () => {
  publish(Topic.showExceptionMessage, 1310, 'Bad <b>name</b>', '')
  const text = (selector: string) => document.querySelector(`#kavri-msg-toaster ${selector}`)?.textContent
  expect(text('.msgtxt')?.replace(/\s+/g, ' ').trim()).toBe('Error 1310 Bad <b>name</b>')
  let opened = 0
  subscribe(Topic.cmdShowErrorLog, () => opened++)
  document.querySelector<HTMLElement>('#kavriToasterErrLogBtn button')!.click()
  publish(Topic.showWarningMessage, 'Careful', 'Old browser')
  expect([opened, document.querySelectorAll('#kavri-msg-toaster').length]).toEqual([1, 1])
  expect([text('.kavriToasterErrNum'), text('.kavriToasterDetailMsg')]).toEqual([undefined, 'Old browser'])
})

// The fourth argument names the topic that ends the message. Hiding may take a while, hence the
// polling.
test('a warning about the place of the map stays until that changes', async () => {
  publish(Topic.showWarningMessage, 'Off by 9 ft', '', Topic.mapLocationChanged)
  const toaster = document.getElementById('kavri-msg-toaster')!
  expect(toaster.checkVisibility()).toBe(true)
  publish(Topic.mapLocationChanged)
  await expect.poll(() => toaster.checkVisibility(), { timeout: 30_000 }).toBe(false)
})
