import { nls } from '../../nls'
import { role, Topic } from '../../tenum'
import { publish } from '../../topic'
import { features } from '../../utility/Compatibility'
import type { GeomPoint } from '../../utility/GeomPoint'
import { asCroppable } from '../roles'
import type { _ShapeBase } from '../ShapeBase'
import type { MenuEntry, MenuItem } from '../types'

const separator: MenuItem = { separator: true }
const text = nls.core

const PROFILES = [
  ['profileLine', 'line'],
  ['profileArc', 'arc'],
  ['profileDoubleArc', 'doublearc'],
  ['profileTripleArc', 'triplearc'],
  ['profileOffsetArc', 'offsetarc'],
  ['profileCircle', 'closedpathcircle'],
] as const

/** The entries of the shape's context menu, for a click at the point. */
export function buildContextMenu(shape: _ShapeBase, pt: GeomPoint): MenuItem[] {
  const items: MenuItem[] = [
    { id: 'cut', label: text.cut, command: 'cut', enabledBy: 'canCutCopy' },
    { id: 'copy', label: text.copy, command: 'copy', enabledBy: 'canCutCopy' },
    { id: 'paste', label: text.paste, command: 'paste', value: pt, enabledBy: 'canPaste' },
    ...pictureItems(shape),
  ]
  const roomy = !isPhoneOrTablet()
  if (roomy && shape.canArrange()) items.push(separator, command('bringToFront'), command('sendToBack'))
  if (roomy && shape.canUngroup()) items.push(separator, { ...command('ungroup'), value: shape.getId() })
  if (shape.canSetProfile()) shape.addProfileMenus(items)
  if (roomy && shape.canFlip()) items.push(separator, ...aspectItems(shape), ...flipItems)
  if (shape.canConvertToStreet()) {
    const run = () => publish(Topic.cmdConvertToStreet, 'paved')
    items.push({ id: 'convertToStreet', label: text.convertToStreet, run })
  }
  if (shape.canControlResizing()) {
    const checked = shape.getShowResizeHandles()
    const run = () => publish(Topic.cmdToggleResizeHandles)
    items.push({ id: 'showSizingHandles', label: text.showSizingHandles, checked, run })
  }
  return items.concat(shape.getCustomMenuItems(pt))
}

export function profileMenu(shape: _ShapeBase): MenuItem[] {
  const profiles = PROFILES.filter(([id]) => id !== 'profileCircle' || shape.canSetClosedPathProfile())
  const items = profiles.map(([id, profile]) => ({
    id,
    label: text[id],
    run: () => publish(Topic.cmdProfileSet, profile),
  }))
  return [
    separator,
    { id: 'profileSet', label: text.profileSet, submenu: { id: 'kavriProfileContextMenu', items } },
  ]
}

function command(
  id: 'bringToFront' | 'sendToBack' | 'ungroup' | 'flipVertical' | 'flipHorizontal',
): MenuEntry {
  return { id, label: text[id], command: id }
}

const flipItems = [command('flipVertical'), command('flipHorizontal')]

function aspectItems(shape: _ShapeBase): MenuItem[] {
  if (!shape.getCanRing()) return []
  return [
    { id: 'nextAspect', label: text.nextAspect, run: () => publish(Topic.cmdNextAspect) },
    { id: 'previousAspect', label: text.previousAspect, run: () => publish(Topic.cmdPreviousAspect) },
    separator,
  ]
}

function pictureItems(shape: _ShapeBase): MenuItem[] {
  const items: MenuItem[] = []
  const picture = () => asCroppable(shape.getComponent(role.core))
  if (shape.canCrop()) {
    const iconClass = 'kavriEditorIcon2 kavriEditorIcon-crop_image'
    items.push({
      id: 'cropImage',
      label: text.cropImage,
      iconClass,
      run: () => picture()?.activateCropMode(),
    })
  }
  if (shape.canScale()) {
    const iconClass = 'kavriEditorIcon2 kavriEditorIcon-scale_image'
    const run = () => {
      picture()?.activateScaleMode()
      publish(Topic.cmdScaleImage, shape)
    }
    items.push({ id: 'scaleImage', label: text.scaleImage, iconClass, run })
  }
  return items.length ? [separator, ...items] : []
}

/** Their menus leave out what has a button on the screen. */
function isPhoneOrTablet(): boolean {
  return Boolean(features.ios || features.android || features.ipadOS)
}
