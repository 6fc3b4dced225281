import { beforeEach, expect, test, vi } from 'vitest'
import { applyChange } from '../utility/textChange'
import { HandedWork, type WorkNews } from './handedDiagram'

/** What the page listens to, and what it says last. */
const bridge = vi.hoisted(() => ({
  orders: {} as Record<string, () => unknown>,
  last: '',
  isProven: true,
  isHeard: true,
}))
/** What the program answers: it may be lost, or the program may lack the text before. */
const program = vi.hoisted(() => ({ status: 200, texts: new Map([[0, '']]), announced: 0 }))

vi.mock('../runtime/bridge', () => ({
  on: (name: string, listener: () => unknown) => Object.assign(bridge.orders, { [name]: listener }),
  ask: async (path: string, number: number) => {
    if (path === '/kept/coming') program.announced = number
  },
  sendLast(_path: string, text: string) {
    bridge.last = text
    return bridge.isHeard
  },
}))
vi.mock('../runtime/servedPage', () => ({ isProven: () => bridge.isProven }))
vi.mock('../page/log', () => ({ log: { error() {} } }))
vi.mock('../page/programGone', () => ({}))

const receive = ({ number, base, change }: WorkNews) =>
  program.texts.set(number, applyChange(program.texts.get(base)!, change))

const page = { text: '', looks: 0, isAtWork: false, effort: 0 }
const rest = () => vi.advanceTimersByTimeAsync(2000)

beforeEach(() => {
  vi.useFakeTimers()
  const findTime = performance.now.bind(performance)
  let worked = 0
  vi.spyOn(performance, 'now').mockImplementation(() => findTime() + worked)
  Object.assign(page, { text: 'street', looks: 0, isAtWork: false, effort: 0 })
  Object.assign(program, { status: 200, texts: new Map([[0, '']]), announced: 0 })
  vi.stubGlobal('PointerEvent', class extends Event {})
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('document', { documentElement: new EventTarget() })
  vi.stubGlobal('fetch', async (_path: string, { body }: { body: string }) => {
    if (program.status === 0) throw new TypeError('Failed to fetch')
    if (program.status === 200) receive(JSON.parse(body))
    return new Response(null, { status: program.status })
  })
  new HandedWork({
    findState: () => page.text,
    look(isLeaving) {
      page.looks++
      worked += page.effort
      const text = page.text + (isLeaving ? ', completed' : '')
      return { text, isUnsaved: true, isOlder: page.isAtWork && !isLeaving }
    },
    describe: () => ({}),
    findDownload: () => undefined,
    mayBeLost: () => true,
  })
  return () => {
    vi.restoreAllMocks()
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

const newest = () => [...program.texts.values()].at(-1)

/** @returns what the program has when the page has ended, and whether the browser has to ask */
function close() {
  const mustAsk = bridge.orders['would-lose-diagram']!()
  expect(JSON.parse(bridge.last).isLast).toBe(true)
  receive(JSON.parse(bridge.last))
  return [newest(), mustAsk]
}

test('what stays as it is is looked at once, and a closing page says no more', async () => {
  await rest()
  await rest()
  expect([newest(), page.looks]).toEqual(['street', 1])
  expect([close(), page.looks]).toEqual([['street', false], 1])
})

test('what was still being drawn when its user rested is completed as he leaves, and that stays', async () => {
  page.isAtWork = true
  await rest()
  expect(close()).toEqual(['street, completed', false])
  page.text = 'street, completed, gone on'
  await rest()
  expect(newest()).toBe('street, completed')
})

test('what is being dragged is kept only once it is dropped or its user leaves, however long he holds it', async () => {
  const move = (buttons: number) =>
    window.dispatchEvent(Object.assign(new PointerEvent('pointermove'), { buttons }))
  move(1)
  await rest()
  expect(newest()).toBe('')
  move(0)
  await rest()
  expect(newest()).toBe('street')
  move(1)
  expect(close()).toEqual(['street, completed', false])
})

test('without the program the browser has to ask whether the page may go', () => {
  bridge.isProven = false
  expect(bridge.orders['would-lose-diagram']!()).toBe(true)
  bridge.isProven = true
})

test('the browser has to ask, too, where the last word may not have arrived', () => {
  bridge.isHeard = false
  expect(close()).toEqual(['street, completed', true])
  bridge.isHeard = true
})

test.each([
  ['lost on its way', 0],
  ['refused, for the program has another text', 409],
  ['refused in haste', 500],
])('a hand-over that is %s takes nothing from the program', async (_, status) => {
  await rest()
  page.text = 'street, car'
  program.status = status
  await rest()
  expect(newest()).toBe('street')
  expect(close()).toEqual(['street, car, completed', false])
  if (status === 409) program.texts = new Map([[0, '']])
  program.status = 200
  page.text = 'street, car, tree'
  window.dispatchEvent(new Event('keydown'))
  await rest()
  expect(newest()).toBe('street, car, tree')
})

test('the program has each stroke a moment later, also of a user who never rests', async () => {
  await rest()
  // The first look at a large diagram.
  Object.assign(page, { text: 'crossing', effort: 2000 })
  await rest()
  page.effort = 0
  const behind: string[] = []
  for (let strokes = 0; strokes < 9; strokes++) {
    page.text = `${strokes} strokes`
    for (let moves = 0; moves < 50; moves++) {
      window.dispatchEvent(Object.assign(new PointerEvent('pointermove'), { buttons: 0 }))
      await vi.advanceTimersByTimeAsync(16)
    }
    if (newest() !== page.text) behind.push(page.text)
  }
  expect([behind, page.looks]).toEqual([[], 11])
})

test('the program knows that there is more while something is being dragged', async () => {
  const isMore = () => program.announced > Math.max(...program.texts.keys())
  await vi.advanceTimersByTimeAsync(600)
  expect(isMore(), 'nobody has done anything yet').toBe(false)
  await rest()
  expect(isMore()).toBe(false)
  page.text = 'street, car'
  for (let moves = 0; moves < 20; moves++) {
    window.dispatchEvent(Object.assign(new PointerEvent('pointermove'), { buttons: 1 }))
    window.dispatchEvent(Object.assign(new Event('keydown'), { key: 'Shift' }))
    await vi.advanceTimersByTimeAsync(100)
  }
  expect([newest(), isMore()]).toEqual(['street', true])
  window.dispatchEvent(Object.assign(new PointerEvent('pointerup'), { buttons: 0 }))
  await rest()
  expect([newest(), isMore()]).toEqual(['street, car', false])
  bridge.orders['would-lose-diagram']!()
  expect(isMore(), 'the last word may be lost').toBe(true)
})
