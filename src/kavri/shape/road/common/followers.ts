import { carriedAlong } from '../../../streets/crosswalk/carry'
import { agentOf } from '../../agents'
import { changeCommand } from '../../changeShape'
import type { Crosswalk } from '../crosswalk'
import type { StreetCommon } from '.'

/**
 * The crosswalks that lie on the street before an edit of its axis. The commands that are asked for afterwards
 * take them along and fit them, and so they do with others on which the street has come to lie.
 */
export function followersOf(street: StreetCommon) {
  const before = street.getAxisPath()
  const followers = street.findParticipatingCrosswalks().map((crosswalk) => agentOf<Crosswalk>(crosswalk))
  return () => {
    const [id, after] = [street.getId(), street.getAxisPath()]
    const ids = followers.map((crosswalk) => crosswalk.getId())
    const others = street.findParticipatingCrosswalks().filter((crosswalk) => !ids.includes(crosswalk.id))
    const carried = followers.flatMap((crosswalk) => {
      const center = crosswalk.getCenter()
      const place = carriedAlong(before, after, center)
      if (!place) return []
      const { vx, vy } = center.getVector(place.point)
      return changeCommand(crosswalk, (one) => {
        one.rotate(place.turn, center)
        one.offset(vx, vy)
        one.snapToStreet(id)
      })
    })
    const fitted = others.map((crosswalk) =>
      changeCommand(agentOf<Crosswalk>(crosswalk), (one) => one.snapToStreet(id)),
    )
    return [...carried, ...fitted]
  }
}
