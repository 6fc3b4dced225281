/*
 * Runs feature detection on sample user-agent texts and passes each result on to the browser
 * check, so that detection and warning are tested as one chain. Two smaller tables cover touch
 * points and the mask of pressed buttons.
 */
import { afterEach, expect, test } from 'vitest'
import { Topic } from '../tenum'
import { releaseAll, subscribe } from '../topic'
import { Compatibility, detectFeatures } from './Compatibility'

afterEach(releaseAll)

/**
 * The empty object takes the place of the global page, so no `cefQuery` of the test environment
 * can leak in.
 */
const browser = (userAgent: string, platform = 'Win32', maxTouchPoints = 0) =>
  detectFeatures({ userAgent, platform, maxTouchPoints }, {})

const windows = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko)'

// An expected `undefined` asserts absence: `Edg/130.0` doesn't contain the marker `Edge/`. The
// iPhone's `16_5` gives 16, as number parsing stops at the underscore.
test.each([
  [`${windows} Chrome/64.0 Safari/537.36 Edge/18.17763`, { oldEdge: 18.17763, safari: undefined }, true],
  [`${windows} Chrome/130.0 Safari/537.36 Edg/130.0`, { oldEdge: undefined, safari: undefined }, false],
  ['Mozilla/5.0 (Windows NT 6.1; Trident/7.0; rv:11.0) like Gecko', { ie: undefined, ie11: 11 }, true],
  ['Mozilla/5.0 (Macintosh) AppleWebKit/605.1 Version/17.4 Safari/605.1', { safari: 17.4 }, false],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 16_5 like Mac OS X) Version/16.5 Safari/604.1', { ios: 16 }, false],
  [`${windows} Chrome/130.0 Safari/537.36 VovuvoVadeva/25.1`, { desktopRuntime: 25.1 }, false],
])('recognises %s', (userAgent, expected, warned) => {
  const found = browser(userAgent)
  expect(found).toMatchObject(expected)

  const warnings: string[] = []
  subscribe(Topic.showWarningMessage, (summary) => warnings.push(summary))
  Compatibility.checkBrowserSupport(found)
  expect(warnings).toEqual(warned ? ['Unsupported browser'] : [])
})

test('a tablet that calls itself a desktop Mac is known by its touch points', () => {
  expect(browser('', 'MacIntel', 5).ipadOS).toBe(true)
  expect(browser('', 'MacIntel', 0).ipadOS).toBe(false)
})

// `buttons` is a bit mask: 3 & 1 is 1 although a second button is down too, while 2 & 1 is 0.
test.each([
  [3, true],
  [2, false],
  [0, false],
])('buttons %d: primary button down is %s', (buttons, down) => {
  expect(Compatibility.isLeftButtonDown({ buttons })).toBe(down)
})
