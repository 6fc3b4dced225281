import { measuredEnds } from '../../../streets/areas'
import { carriedAlong } from '../../../streets/crosswalk/carry'
import { changeCommand } from '../../changeShape'
import { playing } from '../../roles'
import type { Crosswalk } from '../crosswalk'
import { asCrosswalk } from '../roles'
import type { StreetCommon } from '.'

interface Follower {
  crosswalk: Crosswalk
  /** Takes it along, and fits it to the street. */
  follow(crosswalk: Crosswalk): void
}

/**
 * The crosswalks that lie on the street before an edit of its axis. What is answered is asked afterwards: it
 * tells of others as well, on which the street has come to lie.
 */
export function followersOf(street: StreetCommon): () => Follower[] {
  const before = street.getAxisPath()
  const onStreet = () => playing(asCrosswalk, street.findParticipatingCrosswalks())
  const followers = onStreet()
  return () => {
    const [id, after] = [street.getId(), street.getAxisPath()]
    const kept = measuredEnds(street.getComponents(), before, after)
    const ids = followers.map((crosswalk) => crosswalk.getId())
    const others = onStreet().filter((crosswalk) => !ids.includes(crosswalk.getId()))
    const carried = followers.flatMap((crosswalk): Follower[] => {
      const center = crosswalk.getCenter()
      const place = carriedAlong(before, after, kept, center)
      if (!place) return []
      const { vx, vy } = center.getVector(place.point)
      const follow = (one: Crosswalk) => {
        one.rotate(place.turn, center)
        one.offset(vx, vy)
        one.snapToStreet(id)
      }
      return [{ crosswalk, follow }]
    })
    const fitted = others.map((crosswalk) => ({
      crosswalk,
      follow: (one: Crosswalk) => one.snapToStreet(id),
    }))
    return [...carried, ...fitted]
  }
}

/** Lets the crosswalks follow by commands. */
export function followByCommands(followers: readonly Follower[]) {
  return followers.map(({ crosswalk, follow }) => {
    const command = changeCommand(crosswalk, follow)
    command.execute()
    return command
  })
}
