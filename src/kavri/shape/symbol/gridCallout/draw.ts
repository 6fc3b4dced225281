/*
 * Turns the rows and the leader of a callout into SVG elements, reusing those already there. The
 * parts are brought up to date first, because the texts are measured inside their columns; the
 * layout follows from those widths, and boxes, grid and texts are placed from the layout. Three
 * ways of turning meet here: boxes carry a rotation, the text group a flip and a rotation, and the
 * grid lines have turned end points instead of a transform. A change to the placing has to keep
 * the three in step.
 */
import { type DataRow, rowLabel } from '../../../symbols/rows'
import { layOutTable, type TableLayout } from '../../../symbols/table'
import { Color, role } from '../../../tenum'
import type { GeomPoint, LineLike, PointLike } from '../../../utility/GeomPoint'
import { Localization } from '../../../utility/Localization'
import { Matrix } from '../../../utility/Matrix'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { getMaxTextLength } from '../../../utility/UtilityText'
import { writeAttributes } from '../../elements'
import { rotationText } from '../../mixins/transformText'
import { type DerivedPart, reconcileParts } from '../../parts'

const THIN = 0.5
const RULE = '#AAAAAA'
const NAMES = 'column1'
const VALUES = 'column2'

export interface Table {
  rows: readonly DataRow[]
  /** Its stop is the centre of the table. */
  leader: LineLike
  /** Degrees. */
  rotation: number
  size: number
  lineWidth: number
}

/** Brings the parts of the callout up to date; only what has changed is written. */
export function drawTable(callout: SVGElement, table: Table): void {
  // A rotation of 0 gives a null transform for the boxes, while the text group keeps its flip.
  const { rows, leader, rotation } = table
  const isRightToLeft = Localization.isRTL()
  const transform = rotation ? rotationText(rotation) : null
  const rect = (attributes: DerivedPart['attributes']): DerivedPart => ({
    tag: 'rect',
    attributes: { ...attributes, 'stroke-width': THIN, transform },
  })
  const parts = reconcileParts(callout, {
    [role.core]: { tag: 'line' },
    [role.visibleCore]: { tag: 'line', attributes: ends(leader.ptStart, leader.ptStop) },
    [role.calloutRect]: rect({ fill: Color.white }),
    [role.columnBackground]: rect({ fill: 'lightgrey', 'stroke-opacity': 0 }),
    [role.gridLines]: { tag: 'g', attributes: { 'stroke-width': THIN, transform: null } },
    [role.calloutTopRect]: rect({ fill: 'none', 'stroke-opacity': 1 }),
    [role.outerText]: {
      tag: 'g',
      attributes: {
        fill: Color.black,
        stroke: Color.black,
        'text-anchor': 'start',
        direction: isRightToLeft ? 'rtl' : null,
        transform: rotation ? `scale(1, -1),rotate(${-rotation})` : 'scale(1, -1)',
      },
    },
  }) as Record<string, SVGElement>
  // Needed before the measuring below: the names are bold, and their width is taken in the column
  // that makes them so.
  const { column1, column2 } = reconcileParts(parts[role.outerText], {
    [NAMES]: { tag: 'g', attributes: { 'font-weight': 'bold', 'stroke-width': 0 } },
    [VALUES]: { tag: 'g', attributes: { 'stroke-width': 0 } },
  }) as Record<string, SVGElement>

  const [names, values] = [rows.map(rowLabel), rows.map(({ value }) => value)]
  // The row count replaces the array that comes in with the spread, so it has to stand after it.
  const layout = layOutTable({
    ...table,
    rows: rows.length,
    names: getMaxTextLength(names, column1),
    values: getMaxTextLength(values, column2),
    isRightToLeft,
  })
  // Boxes and texts are turned about the origin.
  const center = Matrix.rotation(-rotation).apply(leader.ptStop)
  const { width, height, nameColumn } = layout
  // The corner with the lowest x and y: a table of 80 by 40 around (100, 50) starts at (60, 30).
  const box = { x: center.x - width / 2, y: center.y - height / 2, width, height }
  writeAttributes(parts[role.calloutRect], box)
  writeAttributes(parts[role.calloutTopRect], box)
  writeAttributes(parts[role.columnBackground], {
    ...box,
    x: center.x + nameColumn.left,
    width: nameColumn.width,
  })
  drawGrid(parts[role.gridLines], layout, Matrix.rotation(rotation).translate(center.x, center.y))
  drawColumn(column1, names, center, layout.nameStart, layout.baselines)
  drawColumn(column2, values, center, layout.valueStart, layout.baselines)
}

const ends = (from: PointLike, to: PointLike) => ({ x1: from.x, y1: from.y, x2: to.x, y2: to.y })

/**
 * The layout counts from the middle of the table, so a rule runs from minus half the width to plus
 * half; the matrix moves and turns both ends.
 */
function drawGrid(grid: SVGElement, { width, height, rules, divider }: TableLayout, place: Matrix): void {
  const line = (x1: number, y1: number, x2: number, y2: number) =>
    ends(place.apply({ x: x1, y: y1 }), place.apply({ x: x2, y: y2 }))
  const lines = [
    ...rules.map((y) => ({ 'kvr-role': role.gridLine, stroke: RULE, ...line(-width / 2, y, width / 2, y) })),
    { 'kvr-role': role.vertGridLine, stroke: null, ...line(divider, height / 2, divider, -height / 2) },
  ]
  // The divider comes last, so with another number of rules an element may change from one kind to
  // the other. Role and stroke are therefore part of what is written.
  childrenFor(grid, 'line', lines.length).forEach((element, i) => {
    writeAttributes(element, lines[i])
  })
}

function drawColumn(
  column: SVGElement,
  texts: string[],
  center: GeomPoint,
  start: number,
  baselines: number[],
) {
  childrenFor(column, 'text', texts.length).forEach((element, row) => {
    // A value reads in the direction of its own language.
    const reading = { 'unicode-bidi': Localization.isRTL() ? 'plaintext' : null }
    // The group flips the y axis, hence the minus: a centre at 50 and a baseline of 5 give -55,
    // which shows at 55.
    writeAttributes(element, { x: center.x + start, y: -(center.y + baselines[row]), ...reading })
    // Compared first, since assigning textContent replaces the text node even when the words are
    // the same.
    if (element.textContent !== texts[row]) element.textContent = texts[row]
  })
}

/** Leaves the group with that many elements of the type. */
function childrenFor(group: SVGElement, tag: 'line' | 'text', count: number): Element[] {
  // A copy, because the collection of children is live and would shift while the surplus is
  // removed. With five present and three wanted, the last two go; with one present, two are
  // appended.
  const present = Array.from(group.children).filter((child) => child.localName === tag)
  for (const extra of present.slice(count)) extra.remove()
  return Array.from({ length: count }, (_, i) => present[i] ?? group.appendChild(createSvgElement(tag)))
}
