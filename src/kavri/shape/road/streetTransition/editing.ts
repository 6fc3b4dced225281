/*
 * Reads and changes the selected stripe or lane of a transition. Edits go to the stored connection
 * records, not to the laid out section, because a redraw lays that section out anew from them.
 * Most setters therefore run through a few private helpers that find the record by key, store the
 * list together with the status, and redraw. Pattern changes and deletions can also be wrapped in
 * commands, which are run at once or handed to the caller. An edit that adds or removes
 * connections works on a copy, which is stored only if the edit succeeds.
 */
import { carryLengths, createPattern } from '../../../streets/patternSections'
import type { StripeSection } from '../../../streets/records'
import {
  fractionAt,
  paintedBetween,
  restyledAt,
  setDashLength,
  setGapLength,
  splitAt,
} from '../../../streets/stripePatterns'
import { type EditedTransition, removeConnection } from '../../../streets/transition/edits'
import {
  isConnection,
  type StripeConnection,
  type TransitionRegion,
} from '../../../streets/transition/records'
import { type DirectionOfTravel, type StripePattern, svgAttr } from '../../../tenum'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import { changeCommand } from '../../changeShape'
import type { ShapeCommand } from '../../types'
import { TransitionDrawing } from './drawing'

type Sections = readonly StripeSection[]

/** Reads and changes the stripe or lane that is selected: property pages and tools call these by name. */
export abstract class TransitionEditing extends TransitionDrawing {
  /**
   * Searches the laid out section. A selected stripe gives undefined, so the lane getters have no
   * value for it.
   */
  protected selectedRegion(): TransitionRegion | undefined {
    const record = this.getSection().find(({ key }) => key === this.idSelectedComponent)
    return record && record.__serializedType !== 'stripe' ? record : undefined
  }
  protected selectedConnection(): StripeConnection | undefined {
    return this.findConnection(this.idSelectedComponent)
  }

  /** Changes the records of the selected part, which others may not share, and shows it. */
  private editSelected(fields: Partial<TransitionRegion>): void {
    // Only the matching lane is replaced by a changed copy. With a stripe selected no item
    // matches, and the same records are stored again.
    const items = this.getConnections().map((item) =>
      item.key === this.idSelectedComponent && !isConnection(item) ? { ...item, ...fields } : item,
    )
    this.storeConnections(items, this.getStatus())
    this.redraw()
  }
  /**
   * The edit changes the found record in place, and the list is then read again and stored. This
   * counts on findConnection handing out the stored record itself, not a copy. False means that no
   * connection has the key, and nothing is stored or drawn.
   */
  private editConnection(key: number | undefined, edit: (connection: StripeConnection) => void): boolean {
    const connection = this.findConnection(key)
    if (!connection) return false
    edit(connection)
    this.storeConnections(this.getConnections(), this.getStatus())
    this.redraw()
    return true
  }

  override getPrimaryColor(): string | undefined {
    const stripe = this.getSelectedComponent()
    // For a stripe the colour comes from the drawn element, not from its record, so it is as
    // current as the last drawing.
    return stripe ? agentOf(stripe).getEffectiveAttribute(svgAttr.stroke) : this.getStrokeColor()
  }
  override setPrimaryColor(color: string | undefined): void {
    if (this.idSelectedComponent === undefined) this.setStrokeColor(color)
    else this.editConnection(this.idSelectedComponent, (connection) => (connection.color = color))
  }
  override getFillColor(): string | undefined {
    return this.selectedRegion()?.color
  }
  override setFillColor(color: string | undefined): void {
    // An empty or undefined colour is ignored, and the lane keeps the one it has.
    if (color) this.editSelected({ color })
  }
  /** Percent. What isn't one makes the lane invisible. */
  setTransparency(percent: unknown): void {
    const value = Number(percent)
    // 25 gives an opacity of 0.75 and 100 gives 0. 150 is out of range and 'abc' becomes NaN,
    // which fails both comparisons, so both give 0. Null and an empty string convert to 0 percent
    // and make the lane opaque.
    const isValid = value >= 0 && value <= 100
    this.editSelected({ opacity: isValid ? 1 - value / 100 : 0 })
  }
  getDirectionOfTravel(): DirectionOfTravel | undefined {
    return this.selectedRegion()?.travelDir
  }
  override setDirectionOfTravel(travelDir: DirectionOfTravel): void {
    this.editSelected({ travelDir })
  }
  getStripeWidth(): number {
    return this.selectedConnection()?.width ?? 4
  }
  setStripeWidth(width: number): void {
    this.editConnection(this.idSelectedComponent, (connection) => (connection.width = width))
  }

  /** A connection that was painted isn't restyled by its street any more. */
  private paint(key: number | undefined, edit: (sections: Sections) => StripeSection[]): boolean {
    return this.editConnection(key, (connection) => {
      connection.patterns = edit(connection.patterns)
      connection.autoPattern = false
    })
  }
  /** A command that changes the selected part; none without one. */
  private selectedCommand(execute: boolean, edit: (transition: this, key: number) => void) {
    // The key is taken now, since the command may run later, when something else is selected.
    const key = this.idSelectedComponent
    if (key === undefined) return undefined
    const command = changeCommand(this, (transition) => {
      edit(transition, key)
      transition.refreshMarksIfSelected()
    })
    if (execute) command.execute()
    return command
  }
  setStripePattern(pattern: StripePattern, execute = true): ShapeCommand | undefined {
    return this.selectedCommand(execute, (transition, key) => transition.setStripePatternByKey(pattern, key))
  }
  /** Of the selected section, or of the whole stripe. */
  setStripePatternByKey(pattern: StripePattern, key: number): void {
    const selected = this.idSelectedSubComponent
    this.paint(key, (sections) => {
      // Compared with undefined because section 0 is a valid selection. A number beyond the last
      // section finds nothing, and the whole stripe is painted.
      const old = selected === undefined ? undefined : sections[selected]
      const section = carryLengths(old ?? sections[0] ?? {}, createPattern(pattern))
      // Keeping startPct leaves the borders in place: with sections starting at 0, 40 and 70,
      // repainting number 1 gives one that still starts at 40. The with call copies the list, so
      // the old one isn't changed.
      return old ? sections.with(selected!, { ...section, startPct: old.startPct }) : [section]
    })
  }
  setStripeDashLength(length: unknown): void {
    this.changeLengths(length, setDashLength)
  }
  setStripeGapLength(length: unknown): void {
    this.changeLengths(length, setGapLength)
  }
  /** A stripe that has no such length goes on following its street. */
  private changeLengths(length: unknown, change: (sections: Sections, length: number) => void): void {
    const before = this.selectedConnection()?.patterns
    if (!before || typeof length !== 'number') return
    // The change works on a clone, so that the result can be compared with the untouched sections
    // below.
    const sections = structuredClone(before)
    const selected = this.idSelectedSubComponent
    // The slice is a new list of the same section objects, so changing a section in it also
    // changes it in the clone. With number 1 selected it holds just the second section.
    change(selected === undefined ? sections : sections.slice(selected, selected + 1), length)
    // Calling paint would switch autoPattern off, so it is skipped when no length has changed.
    if (JSON.stringify(sections) !== JSON.stringify(before))
      this.paint(this.idSelectedComponent, () => sections)
  }

  setStripePatternAtPoint(pattern: StripePattern, point: GeomPoint): boolean {
    return this.paintAt(point, (sections, at) => restyledAt(sections, at, pattern))
  }
  splitStripeAtPoint(point: GeomPoint): boolean {
    return this.paintAt(point, splitAt)
  }
  private paintAt(
    point: GeomPoint,
    edit: (sections: Sections, fraction: number) => StripeSection[],
  ): boolean {
    // The hit is a copy. Only its key and fraction are used, and the edit is made on the stored
    // connection.
    const hit = this.getStripeClosest(point)
    return !!hit && this.paint(hit.stripe.key, (sections) => edit(sections, hit.fromStartPercent))
  }
  stripePaintPartialByKey(
    key: number,
    _part: string,
    from: PointLike,
    to: PointLike,
    pattern: StripePattern,
  ): void {
    const profile = this.getStripePathDataPrimary(key)
    if (!profile) return
    // The two fractions keep the order of the given points; they aren't sorted here.
    const [a, b] = [from, to].map((point) => fractionAt(profile, point))
    this.paint(key, (sections) => paintedBetween(sections, a, b, pattern))
  }

  /** Runs an edit of the connections; false when it refuses or an end of the transition is free. */
  protected editConnections(edit: (transition: EditedTransition) => boolean): boolean {
    const streets = this.getJoinedStreets()
    if (!streets) return false
    const [start, stop] = streets
    // Cloned so that an edit that refuses halfway leaves the stored records as they were.
    const items = structuredClone(this.getConnections())
    const transition: EditedTransition = { start, stop, items, status: this.getStatus() }
    if (!edit(transition)) return false
    // Read back from the transition object, since the edit may have put another list or status
    // there. Drawing is left to the caller.
    this.storeConnections(transition.items, transition.status)
    return true
  }
  /** Both stripes that the connection joined stay free. */
  removeAndPreventConnection(key: number): void {
    if (this.editConnections((transition) => removeConnection(transition, key))) this.redraw()
  }
  deleteStripeConnection(execute = true): ShapeCommand | undefined {
    return this.selectedCommand(execute, (transition, key) => transition.removeAndPreventConnection(key))
  }
  /** Deletes the selected stripe; without one, the transition. */
  override deletionCommandsPrepare(commands: ShapeCommand[]): void {
    if (this.getSelectedComponent()) {
      // The command is only handed over here, not run. There is none only when no key is selected.
      commands.push(this.deleteStripeConnection(false)!)
      return
    }
    // The count shows whether the inherited method added a command. Without it, the last one in
    // the list could belong to another shape.
    const count = commands.length
    super.deletionCommandsPrepare(commands)
    // Its place among the streets follows from their kind, not from the neighbours of that moment.
    if (commands.length > count) Object.assign(commands.at(-1)!, { idNextShape: '' })
  }
}
