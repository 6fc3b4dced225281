/*
 * Runs findPageLocale() against a real script element whose attribute holds a locale, the name of
 * a global function, or nothing, in which case the browser's language decides.
 */
import { afterEach, expect, test } from 'vitest'
import { findPageLocale, toSupportedLocale } from './locale'

const script = document.createElement('script')

afterEach(() => script.remove())

test.each([
  ['IT-it', 'it-it'],
  ['getEditorLocale', 'ar-eg'],
  ['', toSupportedLocale(navigator.language)],
])('a page whose script says "%s" has the locale %s', (given, locale) => {
  Object.assign(window, { getEditorLocale: () => 'ar-EG' })
  script.setAttribute('data-diagram-editor-locale', given)
  document.head.append(script)
  expect(findPageLocale()).toBe(locale)
})
