import { kavri } from '../kavri'
import { _DrawBase } from '../observer/_DrawBase'
import type { ShapeAgent } from '../shape/types'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { store } from './documents/store'
import type { ModeSwitcher } from './ModeSwitcher'

const RECTANGLES = ['selectRectangle', 'zoomToSelectRectangle']

/** Arms the tool. Chosen while it is armed, it is put away. */
export function startTool(switcher: ModeSwitcher, tool: string, argument?: unknown): void {
  const { active, activeName, modes } = switcher
  const isRectangle = RECTANGLES.includes(tool)
  const name = tool === 'stripeEraser' ? tool : isRectangle ? 'dragSelect' : 'preDraw'
  const isArmed = name === activeName && active?.shapeKey === tool
  publish(Topic.terminateDraw)
  if (isArmed) return
  switcher.activate(name)
  modes[name].startup(tool, argument)
  publish(Topic.showEmptyDiagramInfo, isRectangle && kavri.diagramManager.isDiagramEmpty())
  publish(Topic.shapeUnselectAll)
  publish(Topic.drawStart, tool)
}

export function startPictureScaling(switcher: ModeSwitcher, picture: ShapeAgent): void {
  publish(Topic.terminateDraw)
  switcher.activate('scaleImage')
  switcher.modes.scaleImage.startup(picture)
}

/**
 * Whoever stores completes a drawing. One of which nothing is finished yet goes on, and isn't in the text; for a mere
 * look, with `keepDrawing`, that holds for all.
 */
export function storeWhileDrawing(
  { active }: ModeSwitcher,
  ...[options, ...more]: Parameters<typeof store>
): void {
  const goesOn =
    active instanceof _DrawBase && !options.skipIfBusy && (options.keepDrawing === true || !active.settle())
  if (goesOn) active.setAside(() => store({ ...options, keepDrawing: true }, ...more))
  else store(options, ...more)
}
