/*
 * Adds the look of a crosswalk on top of the class that holds its lines. Type, colour, bar sizes
 * and end angles are metadata, the outside stripe width is the stroke width, and the background
 * opacity sits on the drawn rectangle. Each getter falls back to a default when its value is
 * missing or unusable. Most setters check the value, store it and call rebuild, which reads
 * everything again and replaces the stripe group.
 */
import { type Band, type Corners, mapCorners, roundLength } from '../../../streets/crosswalk/band'
import type { CrosswalkStyle } from '../../../streets/crosswalk/paint'
import { Color, type CrosswalkStripeType, crosswalkStripeType, kvrMeta, role, svgAttr } from '../../../tenum'
import { isTypeofNumber } from '../../../utility/Utility'
import { replacePart } from '../../parts'
import { MAX_STRIPE_WIDTH, OUTSIDE_STRIPE_WIDTH, usualBars } from './limits'
import { CrosswalkLines } from './lines'
import { createStripes } from './stripes'

/** What a crosswalk looks like. The property pages read and write it by attribute. */
export abstract class CrosswalkStyling extends CrosswalkLines {
  /** Draws everything anew from the lines, with what is given of the band changed. */
  protected rebuild(changes: Partial<Band> = {}): void {
    // Fields that aren't passed in are read from the present lines, so a call without arguments
    // redraws the same band.
    const { line, width, reach } = { ...this.getBand(), ...changes }
    const band = { line, width: roundLength(width), reach: mapCorners(reach, roundLength) }
    this.writeLines(band)
    // Taken from the old group while that still exists. After replacePart the former opacity
    // couldn't be found any more.
    const colors = { stripes: this.getStripeColor(), backgroundOpacity: this.getBackgroundOpacity() }
    const stripes = createStripes(band, this.getStyle(), colors)
    replacePart(this.node, role.crosswalkStripes, stripes, (made) =>
      this.getComponent(role.coreBottom)?.after(made),
    )
    this.refreshTextPlacement()
  }
  override refreshNonCoreElements(): void {
    this.rebuild()
  }

  /**
   * Collects all that the drawing needs, with 0 for bar sizes that the type doesn't have.
   */
  private getStyle(): CrosswalkStyle {
    return {
      type: this.getStripeType(),
      outsideWidth: this.getOutsideStripeWidth(),
      insideWidth: this.getInsideStripeWidth() ?? 0,
      insideGap: this.getInsideGapWidth() ?? 0,
      endAngles: this.getEndAngles(),
    }
  }
  private getEndAngles(): Corners<number> {
    // Falls back to 0 for an angle that is missing or can't be read as a number.
    const read = (key: string) => Number(this.getMetadata(key)) || 0
    return {
      topLeft: read(kvrMeta.topLeftEndCapAngle),
      topRight: read(kvrMeta.topRightEndCapAngle),
      bottomLeft: read(kvrMeta.bottomLeftEndCapAngle),
      bottomRight: read(kvrMeta.bottomRightEndCapAngle),
    }
  }
  /**
   * Doesn't redraw, so a caller that wants to see the new ends has to rebuild afterwards.
   */
  protected storeEndAngles({ topLeft, topRight, bottomLeft, bottomRight }: Corners<number>): void {
    this.store({
      [kvrMeta.topLeftEndCapAngle]: topLeft,
      [kvrMeta.topRightEndCapAngle]: topRight,
      [kvrMeta.bottomLeftEndCapAngle]: bottomLeft,
      [kvrMeta.bottomRightEndCapAngle]: bottomRight,
    })
  }
  /** In one write. */
  protected store(metadata: Readonly<Record<string, unknown>>): void {
    this.beginMetaDataTransaction()
    for (const [key, value] of Object.entries(metadata)) this.setMetadata(key, value)
    this.endMetaDataTransaction()
  }

  /** Along the street, with the outside stripes. */
  getWidth(): number {
    // The band is measured between the middles of the outside stripes, and half a stripe sticks
    // out on either side: 108 and 12 make 120.
    return this.getBand().width + this.getOutsideStripeWidth()
  }
  setWidth(width: unknown): void {
    if (!isTypeofNumber(width)) return
    const stripe = this.getOutsideStripeWidth()
    // Undoes the sum in getWidth, after raising the whole to at least two stripes. With stripes of
    // 12, asking for 20 gives 24 - 12, a band of 12.
    this.rebuild({ width: Math.max(width, 2 * stripe) - stripe })
  }

  getStripeType(): CrosswalkStripeType {
    return this.getMetadata<CrosswalkStripeType>(kvrMeta.stripeType) ?? crosswalkStripeType.horizontal
  }
  /** The bars get the usual sizes of the new type. */
  setStripeType(type: CrosswalkStripeType): void {
    if (!Object.hasOwn(crosswalkStripeType, type)) return
    // Undefined for types without bars, so no size of the former type stays behind as a number.
    const bars = usualBars[type]
    this.store({
      [kvrMeta.stripeType]: type,
      [kvrMeta.insideStripeWidth]: bars?.width,
      [kvrMeta.insideGapWidth]: bars?.gap,
    })
    this.rebuild()
  }
  getStripeColor(): string {
    // Black also replaces an empty string.
    return this.getMetadata<string>(kvrMeta.stripeColor) || Color.black
  }
  setStripeColor(color: string): void {
    this.setMetadata(kvrMeta.stripeColor, color)
    this.rebuild()
  }

  getOutsideStripeWidth(): number {
    const width = Number.parseFloat(this.getEffectiveAttribute(svgAttr.strokeWidth) ?? '')
    // NaN from a missing attribute fails this test as a negative width does, while 0 passes.
    return width >= 0 ? width : OUTSIDE_STRIPE_WIDTH
  }
  /** The stripes stay where they are, unless they would overlap. */
  setOutsideStripeWidth(value: unknown): void {
    if (!isTypeofNumber(value)) return
    const width = withinLimits(value)
    // Must come before rebuild, which asks for the stroke width again. The band then grows if the
    // stripes would overlap: 10 becomes 18 for stripes of 18.
    this.setLineWidth(width)
    this.rebuild({ width: Math.max(this.getBand().width, width) })
  }
  getInsideStripeWidth(): number | undefined {
    // Only a missing or unusable size gives way to the usual one. A stored 0 stays 0.
    return this.readWidth(kvrMeta.insideStripeWidth) ?? usualBars[this.getStripeType()]?.width
  }
  setInsideStripeWidth(width: unknown): void {
    this.writeWidth(kvrMeta.insideStripeWidth, width)
  }
  getInsideGapWidth(): number | undefined {
    return this.readWidth(kvrMeta.insideGapWidth) ?? usualBars[this.getStripeType()]?.gap
  }
  setInsideGapWidth(width: unknown): void {
    this.writeWidth(kvrMeta.insideGapWidth, width)
  }
  private readWidth(key: string): number | undefined {
    const width = this.getMetadata(key)
    // Guards the drawing against sizes that are negative or no numbers.
    return isTypeofNumber(width) && width >= 0 ? width : undefined
  }
  private writeWidth(key: string, width: unknown): void {
    if (!isTypeofNumber(width)) return
    // Stored after limiting, so a size above MAX_STRIPE_WIDTH is kept as that maximum.
    this.setMetadata(key, withinLimits(width))
    this.rebuild()
  }

  private get background(): SVGElement | null | undefined {
    // Takes the first rectangle in the group, which works as long as the background is put in
    // before the bars.
    return this.getComponent(role.crosswalkStripes)?.querySelector('rect')
  }
  private getBackgroundOpacity(): string | null {
    return this.background?.getAttribute(svgAttr.fillOpacity) ?? null
  }
  /** Percent. The stripes themselves stay opaque. */
  getTransparency(): number {
    const opacity = Number.parseFloat(this.getBackgroundOpacity() ?? '')
    // An opacity of 0.4 reads as 60, and a missing one as 0.
    return Number.isNaN(opacity) ? 0 : 100 - 100 * opacity
  }
  setTransparency(value: unknown): void {
    const percent = Number(value)
    // Values outside 0 to 100 fall back to 0 instead of the nearer bound.
    const transparency = percent >= 0 && percent <= 100 ? percent : 0
    this.background?.setAttribute(svgAttr.fillOpacity, String(1 - transparency / 100))
  }
}

/**
 * May stand below the class, since the methods look it up when they are called and not when the
 * class is defined.
 */
const withinLimits = (width: number) => Math.min(Math.max(width, 0), MAX_STRIPE_WIDTH)
