/** The symbols that follow a path. */
import { BLACK, DETAIL, flat, MAIN, rect, segment, shape } from '../figures'
import { atBothEnds, edges, every, FINE, linear, rail } from '../linear'

const RUBBER = '#333333'
const NO_LINE = { 'stroke-opacity': 0 }
const across = (width: number, style = DETAIL) => segment(0, -width / 2, 0, width / 2, style)

/** Grey with dark streaks, so that a print without colour doesn't show it as a stripe of the street. */
const [SKID, STREAK] = ['#8C8C8C', '#1A1A1A']
const streak = (offset: number, width: number, dashes: string) =>
  rail(offset, { stroke: STREAK, 'stroke-width': width, 'stroke-dasharray': dashes })
const [LONG, SHORT] = ['22 7 9 5 30 11', '8 9 26 6 13 8']

export const tireMarks = [
  linear(
    'Skid Mark',
    { width: 7, length: 360, paint: SKID },
    edges(7, NO_LINE),
    streak(2, 2, LONG),
    streak(-2, 2, SHORT),
  ),
  linear(
    'Skid Marks, Pair',
    { width: 68, length: 360, stroke: SKID },
    rail(30.5, { 'stroke-width': 7 }),
    rail(-30.5, { 'stroke-width': 7 }),
    streak(30.5, 3, LONG),
    streak(-30.5, 3, SHORT),
  ),
  linear(
    'Skip Skid Mark',
    { width: 7, length: 360, paint: SKID },
    every(36, rect(0, 0, 22, 7, 2, flat(SKID))),
    every(36, rect(0, 0, 14, 2, 0, flat(STREAK)), 2, 17),
    every(36, rect(0, 0, 12, 2, 0, flat(STREAK)), -2, 20),
  ),
  linear(
    'Yaw Mark',
    { width: 10, length: 360, radius: 900, stroke: RUBBER },
    rail(5, { 'stroke-width': 2 }),
    every(6, segment(-4, -5, 4, 5, MAIN)),
  ),
  linear(
    'Scuff Mark',
    { width: 8, length: 180, stroke: RUBBER },
    rail(3.2, { 'stroke-dasharray': '30 5 12 4' }),
    rail(0, { 'stroke-dasharray': '9 4 36 6' }),
    rail(-3.2, { 'stroke-dasharray': '20 7 26 3' }),
  ),
  linear(
    'Tire Track',
    { width: 9, length: 240, paint: RUBBER },
    every(7, shape('-3,4.5 0,4.5 3,0 0,-4.5 -3,-4.5 0,0', DETAIL)),
  ),
]

export const sidewalk = linear(
  'Sidewalk',
  { width: 60, length: 600, paint: '#EDEDED' },
  edges(60),
  every(60, across(60), 0, 60),
  atBothEnds(across(60, MAIN)),
)

/** Standard gauge: 56.5 in between the heads of the rails. */
export const railroadTracks = linear(
  'Railroad Tracks',
  { width: 102, length: 720, keywords: 'railway|train' },
  every(24, rect(0, 0, 9, 102, 0, DETAIL)),
  rail(29.75, { 'stroke-width': 3 }),
  rail(-29.75, { 'stroke-width': 3 }),
)

export const ditch = linear(
  'Ditch',
  { width: 72, length: 600, paint: '#EEF3E6' },
  edges(72, FINE),
  rail(0, { 'stroke-dasharray': '30 8 4 8' }),
  every(30, across(22), 25),
  every(30, across(22), -25),
)

export const barriers = [
  linear(
    'Guardrail',
    { width: 20, length: 450, sample: 170 },
    every(75, rect(0, 0, 6, 12, 0, BLACK), -3, 0),
    rail(7.5),
    rail(3.5),
  ),
  linear(
    'Concrete Barrier',
    { width: 24, length: 480, paint: '#D9D9D9' },
    edges(24),
    rail(3, FINE),
    rail(-3, FINE),
    every(120, across(24), 0, 120),
    atBothEnds(across(24, MAIN)),
  ),
  linear(
    'Chain-Link Fence',
    { width: 12, length: 480, sample: 120 },
    rail(0),
    every(48, [segment(-6, -6, 6, 6, MAIN), segment(-6, 6, 6, -6, MAIN)], 0, 0),
  ),
  linear('Wooden Fence', { width: 8, length: 480, sample: 120 }, rail(0), every(48, rect(0, 0, 7, 7), 0, 0)),
]

export const barrierTape = linear(
  'Barrier Tape',
  { width: 4, length: 240, paint: '#FFD600', keywords: 'police' },
  edges(4, FINE),
  every(12, shape('-4,-2 0,-2 4,2 0,2', BLACK)),
)
