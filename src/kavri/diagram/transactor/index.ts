import { Topic } from '../../tenum'
import { subscribe } from '../../topic'
import type { AlignKind } from './alignment'
import { TransactorDocument } from './document'

/** Every undoable edit of the diagram goes through it. */
export class Transactor extends TransactorDocument {
  constructor() {
    super()
    for (const [channel, run] of Object.entries(COMMANDS)) {
      subscribe(channel, (...values: unknown[]) => run(this, ...(values as never[])))
    }
  }
}

/** What each command message runs. */
const COMMANDS: Record<string, (transactor: Transactor, ...values: never[]) => void> = {
  [Topic.cmdUndo]: (t) => t.transactionUndo(),
  [Topic.cmdRedo]: (t) => t.transactionRedo(),
  [Topic.cmdDelete]: (t) => t.selectedShapesDelete(),
  [Topic.cmdChangeLayer]: (t, name) => t.changeLayer(name),
  [Topic.cmdShapeBringToFront]: (t) => t.selectedShapesBringToFront(),
  [Topic.cmdShapeSendToBack]: (t) => t.selectedShapesSendToBack(),
  [Topic.cmdProfileSet]: (t, profile) => t.selectedShapeSetProfile(profile),
  [Topic.cmdInnerStripeVisibilityToggle]: (t, arg) => t.selectedStreetInnerStripeVisibilityToggle(arg),
  [Topic.cmdOverpassToggle]: (t, arg) => t.selectedStreetOverpassToggle(arg),
  [Topic.cmdFlipVertical]: (t) => t.selectedShapesFlipVertical(),
  [Topic.cmdFlipHorizontal]: (t) => t.selectedShapesFlipHorizontal(),
  [Topic.cmdNextAspect]: (t) => t.selectedShapesNextAspect(),
  [Topic.cmdPreviousAspect]: (t) => t.selectedShapesPreviousAspect(),
  [Topic.cmdGroup]: (t) => t.selectedShapesGroup(),
  [Topic.cmdUngroup]: (t, idShape) => t.shapeUngroup(idShape),
  [Topic.cmdUngroupSelected]: (t) => t.selectedShapeUngroup(),
  [Topic.cmdConnectStreets]: (t) => t.selectedStreetsConnect(),
  [Topic.cmdAlign]: (t, kind: string) => t.selectedShapesAlign(kind.toLowerCase() as AlignKind),
  [Topic.cmdRotate]: (t, angle) => t.selectedShapesRotate(angle),
  [Topic.cmdOffset]: (t, dx, dy) => t.selectedShapesOffset(dx, dy),
  [Topic.cmdTextMakeLarger]: (t) => t.textMakeLarger(),
  [Topic.cmdTextMakeSmaller]: (t) => t.textMakeSmaller(),
  [Topic.cmdImageImport]: (t, url, width, height, keepSize) => t.imageImport(url, width, height, keepSize),
  [Topic.cmdEraseAndStartOver]: (t) => t.eraseAndStartOver(),
  [Topic.cmdGetMap]: (t, location) => t.getMap(location),
  [Topic.cmdRemoveMap]: (t) => t.removeMap(),
  [Topic.cmdSetMapServiceConfig]: (t, service, config) => t.setMapServiceConfiguration(service, config),
  [Topic.cmdSetMapLocation]: (t, location) => t.setLocation(location),
  [Topic.cmdSetMapOpacity]: (t, opacity) => t.setMapOpacity(opacity),
  [Topic.cmdSegmentDelete]: (t, segment) => t.selectedShapeSegmentDelete(segment),
  [Topic.cmdSegmentMerge]: (t, segment) => t.selectedShapeSegmentMerge(segment),
  [Topic.cmdSegmentSplit]: (t, segment) => t.selectedShapeSegmentSplit(segment),
  [Topic.cmdSmoothPath]: (t) => t.selectedShapeSmoothPath(),
  [Topic.cmdClosePath]: (t) => t.selectedShapeClosePath(),
  [Topic.cmdStreetSplit]: (t, at) => t.selectedStreetSplit(at),
  [Topic.cmdToggleResizeHandles]: (t) => t.selectedShapeToggleResizeHandles(),
  [Topic.cmdToggleStretchHandles]: (t) => t.selectedShapeToggleStretchHandles(),
  [Topic.cmdShapeShowOutline]: (t) => t.selectedShapeShowOutlineOnly(),
  [Topic.cmdSetPrimaryView]: (t, key) => t.setPrimaryView(key),
  [Topic.cmdActivateView]: (t, key) => t.setActiveView(key),
  [Topic.cmdConvertToStreet]: (t, surface) => t.replaceSelectedShapeWithStreet(surface),
  [Topic.cmdMoveAllStructuresToStructuresLayer]: (t, idShape) =>
    t.moveAllStructuresToStructuresLayer(idShape),
}

declare module '../../kavri' {
  interface Kavri {
    transactor: Transactor
  }
}
