import { kavri } from '../../kavri'
import { numberSigns, pageLocale } from '../../nls'
import { registerLayer } from '../../shape/agents'
import { agentName, id, RulerHatchShrinkPct, role, Topic } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { Localization } from '../../utility/Localization'
import { Measurement } from '../../utility/Measurement'
import { toFixed } from '../../utility/UtilityMath'
import { createSvgElement } from '../../utility/UtilitySvg'
import { _LayerBase, createLayerElement } from '../_LayerBase'
import { type RulerLabel, writeLabels } from './labels'
import { type GridMark, type GridScale, gridMarks, gridScale } from './scale'

// Device pixels
const RULER = 20
const HATCH = 0.5
const FONT = 10

const RULER_STYLE = { fill: 'rgb(240,240,240)', 'fill-opacity': 1, 'stroke-width': 0 }
const TICK_STYLE = { stroke: 'rgb(0,69,169)', 'stroke-opacity': 1 }
const HATCH_STYLE = { stroke: 'rgb(119,119,119)' }
const LABEL_STYLE = {
  fill: 'rgb(119,119,119)',
  'stroke-width': 0,
  direction: 'ltr',
  'text-rendering': 'auto',
  transform: 'scale(1, -1)',
}

type Part = keyof typeof role.ruler

/** Rulers along two edges of the view, with marks that follow the pointer, and lines over the drawing. */
export class GridLayer extends _LayerBase {
  isEnabled = false
  /** What rulers and grid count from, in inches. */
  private origin: PointLike = { x: 0, y: 0 }
  private pointer?: PointLike
  private visible = new GeomRect()
  private unitsPerPixel = 1

  static createLayer(name: string): SVGGElement {
    const layer = createLayerElement(agentName.gridLayer, name)
    layer.setAttribute('pointer-events', 'none')
    layer.setAttribute('display', 'none')
    return layer
  }

  override connect(): void {
    const on = this.subscriptions
    on.subscribe(Topic.enableGrid, (isEnabled) => this.onEnableGrid(isEnabled))
    on.subscribe(Topic.onMouseMove, (point) => this.onMouseMove(point))
    on.subscribe(Topic.keyboardPan, () => this.onKeyboardPan())
    on.subscribe(Topic.alignGridToShape, (point) => this.alignToPoint(point))
    on.subscribe(Topic.setGridToDiagramZero, () => this.onSetGridToDiagramZero())
  }

  /** Later parts paint over earlier ones. */
  override initComplete(): boolean {
    this.add('gridLines', 'path', { fill: 'none', stroke: 'rgb(179,179,179)' })
    this.add('horizontalRect', 'rect', RULER_STYLE)
    this.add('verticalRect', 'rect', RULER_STYLE)
    this.add('horizontalTick', 'line', TICK_STYLE)
    this.add('verticalTick', 'line', TICK_STYLE)
    this.add('horizontalHatchMarks', 'path', HATCH_STYLE)
    this.add('verticalHatchMarks', 'path', HATCH_STYLE)
    const anchor = Localization.isRTL() ? 'end' : 'start'
    this.add('horizontalHatchLabels', 'text', {
      ...LABEL_STYLE,
      id: id.horizontalHatchLabels,
      'text-anchor': anchor,
    })
    this.add('verticalHatchLabels', 'text', {
      ...LABEL_STYLE,
      id: id.verticalHatchLabels,
      'text-anchor': 'start',
    })
    this.add('cornerFill', 'rect', RULER_STYLE)
    return true
  }

  private add(part: Part, tag: 'path' | 'rect' | 'line' | 'text', style: Attributes): void {
    const element = createSvgElement(tag, role.ruler[part])
    write(element, style)
    this.node.append(element)
  }

  private part(part: Part): SVGElement {
    return this.getComponent(role.ruler[part])!
  }

  override beforeStore(): void {
    this.hide()
  }

  override isEmpty(): boolean {
    return true
  }

  override erase(_notify: boolean): void {}

  override onZoomPan(_isZoomed: boolean, _isPanned: boolean): void {
    this.refresh()
  }

  override onUOMChange(): void {
    this.refresh()
  }

  onEnableGrid(isEnabled: boolean): void {
    this.isEnabled = isEnabled
    if (isEnabled) this.show()
    else this.hide()
    this.refresh()
  }

  getRulerWidthInDeviceUnits(): number {
    return RULER
  }

  /** Lets rulers and grid count from the point. */
  alignToPoint({ x, y }: PointLike): void {
    this.origin = { x, y }
    this.refresh()
  }

  onSetGridToDiagramZero(): void {
    this.alignToPoint({ x: 0, y: 0 })
  }

  refresh(): void {
    if (!this.isEnabled) return
    this.unitsPerPixel = kavri.diagramManager.getUserUnitsPerPixel()
    this.visible = kavri.diagramManager.getConstrainedVisibleCanvasRect()
    const scale = gridScale(this.unitsPerPixel, Measurement.currentUom)
    const drawing = this.drawingArea()
    if (drawing.Width() > 0 && drawing.Height() > 0) this.placeRulers(drawing)
    this.drawMarks(drawing, scale)
    this.placeTicks()
  }

  /** What the rulers leave of the view. */
  private drawingArea(): GeomRect {
    const area = this.visible.clone()
    area.left += this.pixels(RULER)
    area.top -= this.pixels(RULER)
    return area
  }

  private pixels(count: number): number {
    return count * this.unitsPerPixel
  }

  private placeRulers({ left, top, right, bottom }: GeomRect): void {
    const width = this.pixels(RULER)
    const edge = { x: this.visible.left, width }
    write(this.part('horizontalRect'), { x: left, y: top, width: right - left, height: width })
    write(this.part('verticalRect'), { ...edge, y: bottom, height: top - bottom })
    write(this.part('cornerFill'), { ...edge, y: top, height: width })
  }

  private drawMarks(area: GeomRect, scale: GridScale): void {
    const { x, y } = this.origin
    const { unit } = scale
    const across = gridMarks((area.left - x) / unit, (area.right - x) / unit, scale)
    const down = gridMarks((area.bottom - y) / unit, (area.top - y) / unit, scale)
    const atX = ({ value }: GridMark) => x + value * unit
    const atY = ({ value }: GridMark) => y + value * unit
    const reach = ({ level }: GridMark) => this.pixels(RULER) * (1 - RulerHatchShrinkPct[level])

    const lines = [
      ...across.map((mark) => `M${atX(mark)},${area.top}V${area.bottom}`),
      ...down.map((mark) => `M${area.left},${atY(mark)}H${area.right}`),
    ]
    this.draw('gridLines', lines)
    this.draw(
      'horizontalHatchMarks',
      across.map((mark) => `M${atX(mark)},${area.top}v${reach(mark)}`),
    )
    this.draw(
      'verticalHatchMarks',
      down.map((mark) => `M${area.left},${atY(mark)}h${-reach(mark)}`),
    )
    this.writeRulerLabels(area, scale, across.filter(isLabelled(scale)), down.filter(isLabelled(scale)))
  }

  private draw(part: Part, pieces: readonly string[]): void {
    write(this.part(part), { d: pieces.join(''), 'stroke-width': this.pixels(HATCH) })
  }

  private writeRulerLabels(area: GeomRect, { unit }: GridScale, across: GridMark[], down: GridMark[]): void {
    const isRTL = Localization.isRTL()
    const fontSize = this.pixels(FONT)
    const beside = this.pixels(isRTL ? -4 : 4)
    const horizontal = across
      .map(
        ({ value }): RulerLabel => ({
          text: labelText(value, isRTL),
          x: this.origin.x + value * unit + beside,
          y: -this.visible.top + this.pixels(FONT + 1),
        }),
      )
      .filter(({ text, x }) => isRTL || x + widthOf(text, fontSize) <= area.right)
    const vertical = down
      .map(
        ({ value }): RulerLabel => ({
          text: labelText(value, true),
          x: this.visible.left + this.pixels(4),
          y: -(this.origin.y + value * unit) - this.pixels(2),
        }),
      )
      .filter(({ y }) => -y + fontSize <= area.top)
    for (const part of ['horizontalHatchLabels', 'verticalHatchLabels'] as const) {
      write(this.part(part), { 'font-size': fontSize })
    }
    writeLabels(this.part('horizontalHatchLabels'), 'kvr-horiz-label-txt', horizontal)
    writeLabels(this.part('verticalHatchLabels'), 'kvr-vert-label-txt', vertical)
  }

  onMouseMove(point: PointLike): void {
    this.pointer = point
    if (this.isEnabled) this.placeTicks()
  }

  /** Until the pointer moves again, nobody knows where in the drawing it is. */
  onKeyboardPan(): void {
    this.pointer = undefined
    this.hideTicks()
  }

  private hideTicks(): void {
    for (const part of ['horizontalTick', 'verticalTick'] as const)
      write(this.part(part), { display: 'none' })
  }

  /** The marks on the rulers show where in the drawing the pointer is. */
  private placeTicks(): void {
    const area = this.drawingArea()
    if (!this.pointer || !area.IsPtInside(this.pointer)) {
      this.hideTicks()
      return
    }
    const { x, y } = this.pointer
    const common = { display: 'inline', 'stroke-width': this.pixels(1) }
    write(this.part('horizontalTick'), { ...common, x1: x, x2: x, y1: this.visible.top, y2: area.top })
    write(this.part('verticalTick'), { ...common, x1: this.visible.left, x2: area.left, y1: y, y2: y })
  }
}

type Attributes = Record<string, string | number>

function write(element: SVGElement, attributes: Attributes): void {
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, String(value))
}

function isLabelled({ labelsEachUnit }: GridScale): (mark: GridMark) => boolean {
  return ({ level }) => level === 'major' || (labelsEachUnit && level !== 'micro')
}

/** Zero names the unit; there the direction marks keep digits and signs in order. */
function labelText(value: number, hasDirectionMarks: boolean): string {
  if (value !== 0) return toFixed(Math.abs(value)).replace('.', numberSigns[pageLocale].decimal)
  const zero = Measurement.format(0, { fine: true })
  return hasDirectionMarks ? `\u200f${zero}\u200e` : zero
}

/** Digits are all of one width. */
function widthOf(text: string, fontSize: number): number {
  return text.length * 0.556 * fontSize
}

registerLayer('GridLayer', GridLayer)
