import { areasMatch, curbReturnKeys } from '../../../streets/areas'
import type { IntersectionAreaRecord } from '../../../streets/records'
import type { StreetLike } from '../../../streets/StreetLike'
import { kvrMeta, surfaceType } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import { changeShape } from '../../changeShape'
import type { ShapeAgent, ShapeCommand } from '../../types'
import { StreetAreas } from './areas'
import { type CurbReturnAgent, layerOf } from './layer'

export type StreetShape = ShapeAgent & StreetLike

/** An area of another street, with the key of that street. */
export interface MatchingArea extends IntersectionAreaRecord {
  streetKey: number
}

/** Bridges, tunnels and the inner stripes of intersections, as the user wants them. */
export abstract class StreetPasses extends StreetAreas {
  getCurbReturnsForStreet(): SVGElement[] {
    return layerOf(this.node)?.getCurbReturnsForStreet(this.getKey()) ?? []
  }
  getIntersectionCurbReturns(areaKey: number): SVGElement[] {
    const area = this.findArea(areaKey)
    const keys = area ? curbReturnKeys(area) : []
    return this.getCurbReturnsForStreet().filter((one) =>
      keys.includes(agentOf(one).getMetadata<number>(kvrMeta.key) ?? 0),
    )
  }
  protected findArea(key: unknown): IntersectionAreaRecord | undefined {
    return this.getIntersectionAreas().find((area) => area.key === key)
  }
  private areaToToggle(point?: GeomPoint): IntersectionAreaRecord | undefined {
    return point ? this._getIntersectionAreaAtPoint(point) : this.findArea(this.idSelectedComponent)
  }
  getSelectedIntersectionInfo() {
    const area = this.findArea(this.idSelectedComponent)
    if (!area) return null
    const { key, isOverpass, isUnderpass, suppressStripes } = area
    return { key, isOverpass, isUnderpass, suppressStripes, canBeOverpass: true }
  }

  /** The same crossing, as the other paved streets have it. */
  getMatchingIntersectionAreas(area: IntersectionAreaRecord): MatchingArea[] {
    return this.otherPavedStreets().flatMap((street) =>
      street
        .getIntersectionAreas()
        .filter((other) => areasMatch(area, other))
        .map((other) => ({ ...other, streetKey: street.getKey() })),
    )
  }
  private otherPavedStreets(): StreetPasses[] {
    const streets = layerOf(this.node)?.getStreetsBySurfaceType(surfaceType.paved) ?? []
    return streets.map((one) => agentOf<StreetPasses>(one)).filter((one) => one.getKey() !== this.getKey())
  }

  setOverpass(areaKey: number, isOverpass: boolean, commands: ShapeCommand[]): void {
    this.changeArea(areaKey, commands, {
      isOverpass,
      stripeVisibilityAuto: !isOverpass,
      suppressStripes: !isOverpass,
    })
  }
  setUnderpass(areaKey: number, isUnderpass: boolean, commands: ShapeCommand[]): void {
    this.changeArea(areaKey, commands, {
      isUnderpass,
      stripeVisibilityAuto: !isUnderpass,
      suppressStripes: isUnderpass,
      ...(isUnderpass && { isOverpass: false }),
    })
  }
  private changeArea(
    areaKey: number,
    commands: ShapeCommand[],
    fields: Partial<IntersectionAreaRecord>,
  ): void {
    if (typeof areaKey !== 'number') return
    commands.push(...changeShape(this, (street) => street.writeArea(areaKey, fields)))
  }
  private writeArea(areaKey: number, fields: Partial<IntersectionAreaRecord>): boolean {
    const area = this.findArea(areaKey)
    if (area) Object.assign(area, fields)
    this.setComponents(this.getComponents())
    return !!area
  }

  /** Takes the street over the others at the point, or in the selected area, or back to their level. */
  onOverpassToggle(point?: GeomPoint): ShapeCommand[] {
    const area = this.areaToToggle(point)
    if (!area) return []
    const isOverpass = !area.isOverpass
    const commands: ShapeCommand[] = []
    this.setOverpass(area.key, isOverpass, commands)
    const passCurbReturns = (street: StreetPasses, areaKey: number) => {
      for (const curbReturn of street.getIntersectionCurbReturns(areaKey)) {
        const agent = agentOf<CurbReturnAgent>(curbReturn)
        const command = agent.generateOverpassCommand(this.getKey(), isOverpass)
        if (command.execute()) commands.push(command)
      }
    }
    passCurbReturns(this, area.key)
    for (const street of this.otherPavedStreets())
      for (const other of street.getIntersectionAreas().filter((one) => areasMatch(area, one))) {
        street.setUnderpass(other.key, isOverpass, commands)
        passCurbReturns(street, other.key)
      }
    return commands
  }

  /** From then on the user decides whether the area shows its inner stripes. */
  onInnerStripeVisibilityToggle(point?: GeomPoint): ShapeCommand[] {
    const area = this.areaToToggle(point)
    if (!area) return []
    const fields = { stripeVisibilityAuto: false, suppressStripes: !area.suppressStripes }
    return changeShape(this, (street) => street.writeArea(area.key, fields))
  }
}
