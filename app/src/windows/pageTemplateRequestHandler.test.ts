import '../../test/settings.testing'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import type { PageResponse, Route, Routes } from '../runtime/routes'
import { setLocale } from '../utility/i18n'
import { renderPage, setSession } from './pageTemplateRequestHandler'

let route: Route
const ask = async (path: string): Promise<PageResponse> =>
  route({ method: 'GET', url: new URL(path, 'https://host/'), body: Buffer.alloc(0) })

beforeAll(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  setSession({ add: (_: string, added: Route) => (route = added) } as unknown as Routes)
})

afterEach(() => setLocale('en-US', {}))

test('page templates show the texts of the locale, as text', () => {
  setLocale('xx', { Copy: '<b>Kopie</b> & "mehr"', "Don't": 'Nicht' })
  expect(renderPage(`<p title="{{i18n('Copy')}}">{{i18n("Don't")}} {{i18n('New')}} {{other}}</p>`)).toBe(
    '<p title="&lt;b&gt;Kopie&lt;/b&gt; &amp; &quot;mehr&quot;">Nicht New {{other}}</p>',
  )
})

test.each([
  ['/app/src/windows/pages/shell.css', undefined, 'text/css'],
  ['/app/src/windows/pages/about.page.html?n=1', undefined, 'text/html'],
  ['/app/..%2fpackage.json', 500, undefined],
  ['/app/..%2f..%2f..%2fetc%2fpasswd', 500, undefined],
  ['/app/%2e%2e%2f%2e%2e%2fpackage.json', 500, undefined],
  ['/app/none.css', 500, undefined],
  ['/app/', 500, undefined],
  ['/app/%', 500, undefined],
])('%s', async (path, status, type) => {
  expect(await ask(path)).toMatchObject({ ...(status && { status }), ...(type && { type }) })
})
