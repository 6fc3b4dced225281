import { expect, test, vi } from 'vitest'
import { NativeWindows } from './nativeWindows'

/** The classes of the browser's windows, by their numbers. */
const screen = vi.hoisted(() => ({ classes: new Map<number, string>(), shown: [] as number[] }))

vi.hoisted(() => vi.stubEnv('DISPLAY', ':0'))
vi.mock('./x11', () => ({
  XDisplay: {
    open: async () => ({
      findWindows: async (_: number, names: string[]) =>
        [...screen.classes].flatMap(([window, name]) =>
          names.some((start) => name.startsWith(start)) ? window : [],
        ),
      show: async (window: number) => void screen.shown.push(window),
    }),
  },
}))

test('windows that a browser opens at once are told apart, whichever comes first, and in the next browser, too', async () => {
  const begun = new Map([
    ['1', 'window-a'],
    ['2', 'window-b'],
  ])
  const native = new NativeWindows(
    async () => ({ processId: 1, classNames: ['window'] }),
    () => [...begun.keys(), '3'],
    (id) => begun.get(id),
  )
  screen.classes = new Map([
    [10, 'window-b'],
    [11, 'window-a'],
    // It was opened by the one before.
    [12, 'window-a'],
  ])
  for (const id of ['3', '2', '1']) await native.show(id, false)
  expect(screen.shown).toEqual([12, 10, 11])

  native.forget('1')
  screen.classes = new Map([[20, 'window-a']])
  await native.show('1', false)
  expect(screen.shown.at(-1)).toBe(20)
})
