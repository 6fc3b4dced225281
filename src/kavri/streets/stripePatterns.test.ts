import { expect, test } from 'vitest'
import type { StripePattern } from '../tenum'
import { createPattern } from './patternSections'
import type { Editable, StripeSection } from './records'
import {
  allSections,
  paintedBetween,
  paintedOnLoop,
  restyledAt,
  restyleSection,
  restyleStripe,
  type StripeLines,
  setDashLength,
  splitAt,
} from './stripePatterns'

const section = (pattern: StripePattern, startPct = 0, more: Partial<StripeSection> = {}): StripeSection => ({
  ...createPattern(pattern),
  startPct,
  ...more,
})
const text = (sections: readonly StripeSection[]) =>
  sections.map(({ pattern, startPct }) => `${startPct} ${pattern}`).join(', ')

test.each<[string, number, number, string]>([
  ['the middle', 0.4, 0.6, '0 singledash, 0.4 invisible, 0.6 singledash'],
  ['either way', 0.6, 0.4, '0 singledash, 0.4 invisible, 0.6 singledash'],
  ['nearly from the start', 0.01, 0.5, '0 invisible, 0.5 singledash'],
  ['nearly to the end', 0.1, 0.99, '0 singledash, 0.1 invisible'],
  ['nearly all', 0.01, 0.99, '0 singledash, 0.01 invisible'],
  ['all', 0, 1, '0 invisible'],
  ['nothing', 0.5, 0.5, '0 singledash'],
])('erasing %s', (_, from, to, expected) => {
  expect(text(paintedBetween([section('singledash')], from, to, 'invisible'))).toBe(expected)
})

test('painting over several sections leaves what is outside', () => {
  const sections = [section('singlesolid'), section('singledash', 0.3), section('circles', 0.5)]
  expect(text(paintedBetween(sections, 0.2, 0.6, 'irregular'))).toBe(
    '0 singlesolid, 0.2 irregular, 0.6 circles',
  )
  expect(text(restyledAt(sections, 0.4, 'doubledash'))).toBe('0 singlesolid, 0.3 doubledash, 0.5 circles')
  expect(text(splitAt(sections, 0.4))).toBe('0 singlesolid, 0.3 singledash, 0.4 singledash, 0.5 circles')
})

test('lengths are kept between patterns that have them, and forgotten otherwise', () => {
  const one = section('singledash', 0.5, { dashLength: 30 })
  restyleSection(one, 'doubledash')
  expect(one).toMatchObject({ pattern: 'doubledash', startPct: 0.5, dashLength: 30, gapLength: 48 })
  restyleSection(one, 'singlesolid')
  expect(one).not.toHaveProperty('dashLength')
  restyleSection(one, 'singledash')
  expect(one.dashLength).toBe(96)
})

test('a new pattern or dash length reaches both lines of a turn bay', () => {
  const covered = section('invisible', 0.3, { paintable: false })
  const stripe: Editable<StripeLines> = {
    primary: { profile: '', patterns: [section('singledash', 0, { dashLength: 30 })] },
    axis: { profile: '', patterns: [section('singlesolid'), covered] },
  }
  restyleStripe(stripe, 'singledash')
  expect(text(allSections(stripe))).toBe('0 singledash, 0 singledash, 0.3 invisible')
  expect(allSections(stripe)[1].dashLength).toBe(30)
  setDashLength(allSections(stripe), 50)
  expect(allSections(stripe).map(({ dashLength }) => dashLength)).toEqual([50, 50, undefined])
})

test('erasing ends where a turn bay covers the line', () => {
  const sections = [section('singlesolid'), section('invisible', 0.5, { paintable: false })]
  const erased = paintedBetween(sections, 0.2, 1, 'invisible')
  expect([text(erased), erased[2].paintable]).toEqual(['0 singlesolid, 0.2 invisible, 0.5 invisible', false])
})

test('a loop is erased the shorter way, also across its start', () => {
  const erased = (a: number, b: number) => text(paintedOnLoop([section('singledash')], a, b, 'invisible'))
  expect(erased(0.9, 0.1)).toBe('0 invisible, 0.1 singledash, 0.9 invisible')
  expect(erased(0.4, 0.1)).toBe('0 singledash, 0.1 invisible, 0.4 singledash')
})
