import { isSamePointer } from './samePointer'

/** Tells of each move of a pointer that has pressed a grip, wherever it goes, and of its release. */
export function followPointer(
  press: PointerEvent,
  onMove: (move: PointerEvent) => void,
  onEnd: () => void = () => {},
): void {
  const following = new AbortController()
  const options = { capture: true, signal: following.signal }
  ;(press.currentTarget as Element).setPointerCapture(press.pointerId)
  document.addEventListener('pointermove', (move) => isSamePointer(move, press) && onMove(move), options)
  const end = ({ pointerId }: PointerEvent) => {
    if (pointerId !== press.pointerId) return
    following.abort()
    onEnd()
  }
  document.addEventListener('lostpointercapture', end, options)
}
