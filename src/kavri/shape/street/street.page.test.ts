import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing } from '../../diagram/testDrawing'
import { DividerType, surfaceType } from '../../tenum'
import { GeomPoint } from '../../utility/GeomPoint'
import '../allShapes'
import { agentOf } from '../agents'
import { createPolyLine } from '../create/polyArc'
import type { Street } from '.'
import { createStreetShapeWithAxis } from './create'

beforeEach(() => openTestDrawing())

const axis = () => createPolyLine([new GeomPoint(0, 0), new GeomPoint(1200, 0)])!

test('a street draws its stripes in order', () => {
  const street = createStreetShapeWithAxis(axis(), surfaceType.paved)
  const agent = agentOf<Street>(street)
  const lines = () =>
    Array.from(street.querySelectorAll('[kvr-role=visibleCore]'), (path) => path.getAttribute('d'))
  expect(lines()).toEqual([
    'M0,144 L1200,144',
    expect.stringMatching(/^M0,0 L96,0 M144,0 L240,0 /),
    'M0,-144 L1200,-144',
  ])
  agent.setDividerType(DividerType.painted)
  expect(lines()).toEqual([
    'M0,180 L1200,180',
    'M0,39 L1200,39 M0,33 L1200,33',
    'M0,-33 L1200,-33 M0,-39 L1200,-39',
    'M0,-180 L1200,-180',
  ])
})
