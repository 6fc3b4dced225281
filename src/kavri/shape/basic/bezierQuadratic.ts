import { type _PosnBase, PosnPath } from '../../position'
import { agentName, svgAttr } from '../../tenum'
import { GeomPoint, type PointLike } from '../../utility/GeomPoint'
import { type PathItem, readPath, writePath } from '../../utility/pathData'
import { registerShape } from '../agents'
import { _ShapeBase } from '../ShapeBase'

/** A curve of quadratic segments. Stored drawings may hold some; the editor draws none. */
export class BezierQuadratic extends _ShapeBase {
  override version = 1

  private getItems(): readonly PathItem[] {
    return readPath(this.node.getAttribute(svgAttr.d) ?? '')
  }
  private setItems(items: readonly PathItem[]): void {
    this.node.setAttribute(svgAttr.d, writePath(items))
  }

  getPointStart(): GeomPoint | undefined {
    return this.getPoints()[0]
  }
  getPointStop(): GeomPoint | undefined {
    return this.getPoints().at(-1)
  }
  private getPoints(): GeomPoint[] {
    return this.getItems().flatMap((item) => (item.type === 'Z' ? [] : [new GeomPoint(item.x, item.y)]))
  }
  setPointStart({ x, y }: PointLike): void {
    const [first, ...others] = this.getItems()
    if (first?.type === 'M') this.setItems([{ type: 'M', x, y }, ...others])
  }

  override offset(dx: number, dy: number): void {
    this.setItems(
      this.getItems().map((item) => {
        if (item.type === 'M') return { ...item, x: item.x + dx, y: item.y + dy }
        if (item.type !== 'Q') return item
        return { ...item, x1: item.x1 + dx, y1: item.y1 + dy, x: item.x + dx, y: item.y + dy }
      }),
    )
  }

  override getPosition(): PosnPath {
    return new PosnPath({ pathData: this.node.getAttribute(svgAttr.d) ?? '' })
  }
  override setPosition(record: _PosnBase): void {
    this.node.setAttribute(svgAttr.d, (record as PosnPath).pathData)
  }

  override getPrimaryColor(): string | undefined {
    return this.getStrokeColor()
  }
  override setPrimaryColor(color: string | undefined): void {
    this.setStrokeColor(color)
  }
}

registerShape(agentName.bezierQuadratic, BezierQuadratic)
