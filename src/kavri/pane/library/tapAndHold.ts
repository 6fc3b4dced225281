import { type Widget, whenRested } from '../../ui'

const SLIP_PX = 5

/** One finger that rests on something in the widget is a click with the secondary button. */
export function offerTapAndHold(widget: Widget): void {
  let press: PointerEvent | undefined
  let endRest = () => {}
  const cancel = () => {
    endRest()
    press = undefined
  }
  widget.listen<PointerEvent>(widget.domNode, 'pointerdown', (event) => {
    cancel()
    if (event.pointerType !== 'touch' || !event.isPrimary) return
    press = event
    endRest = whenRested(() => askForMenu(event))
  })
  const onMove = ({ clientX, clientY }: PointerEvent) => {
    if (press && Math.max(Math.abs(clientX - press.clientX), Math.abs(clientY - press.clientY)) >= SLIP_PX)
      cancel()
  }
  widget.listen(document, 'pointermove', onMove, { capture: true })
  widget.listen(document, 'pointerup pointercancel', cancel, { capture: true })
  widget.own({ remove: cancel })
}

function askForMenu(press: PointerEvent): void {
  const { cancelable, view, detail, screenX, screenY, clientX, clientY } = press
  const { ctrlKey, altKey, shiftKey, metaKey } = press
  const place = { screenX, screenY, clientX, clientY }
  const keys = { ctrlKey, altKey, shiftKey, metaKey }
  press.target?.dispatchEvent(
    new MouseEvent('contextmenu', { bubbles: true, cancelable, view, detail, button: 2, ...place, ...keys }),
  )
}
