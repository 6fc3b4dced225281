import { kavri } from '../kavri'
import { _DrawBase } from '../observer/_DrawBase'
import type { ShapeAgent } from '../shape/types'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { store } from './documents/store'
import type { ModeSwitcher } from './ModeSwitcher'

const ZOOM = 'zoomToSelectRectangle'

/** Tools with a mode of their own; the others draw shapes. */
const MODES: Readonly<Partial<Record<string, 'stripeEraser' | 'dragSelect'>>> = {
  stripeEraser: 'stripeEraser',
  selectRectangle: 'dragSelect',
}

/** Arms the tool. Chosen while it is armed, it is put away. */
export function startTool(switcher: ModeSwitcher, tool: string, argument?: unknown): void {
  if (tool === ZOOM) {
    startZoom(switcher)
    return
  }
  const { active, activeName, modes } = switcher
  const name = MODES[tool] ?? 'preDraw'
  const isArmed = name === activeName && active?.shapeKey === tool
  publish(Topic.terminateDraw)
  if (isArmed) return
  switcher.activate(name)
  modes[name].startup(tool, argument)
  publish(Topic.showEmptyDiagramInfo, name === 'dragSelect' && kavri.diagramManager.isDiagramEmpty())
  publish(Topic.shapeUnselectAll)
  publish(Topic.drawStart, tool)
}

/** Lets the user draw a rectangle around what he wants to see. It completes a drawing; a chosen tool waits. */
function startZoom(switcher: ModeSwitcher): void {
  if (switcher.active instanceof _DrawBase) publish(Topic.terminateDraw)
  switcher.look('dragZoom')
  switcher.modes.dragZoom.startup(ZOOM)
  publish(Topic.drawStart, ZOOM)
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
