import { kavri } from '../kavri'
import { nls } from '../nls'
import { Limits, shapeDimensionName } from '../tenum'
import { oneFoot } from '../utility/Measurement'
import type { ShapeLink } from './_MixinShapeValueSelector'
import { attribute, component, dimension } from './adapters'
import { correctable } from './correctable'
import { check, color, cycle, degrees, length } from './kinds'
import type { Delta } from './MeasurementSpinner'

type Limited = keyof typeof Limits extends infer Name ? (Name extends `min${infer Of}` ? Of : never) : never
type Range = Extract<Limited, `Wall${string}` | `Window${string}` | `DoorGarage${string}` | `Tread${string}`>

/** A length between the two limits of that name. */
const within = (range: Range, link: ShapeLink, className: string, delta: Delta = 'minor') =>
  length(link, {
    min: Limits[`min${range}`] * oneFoot,
    max: Limits[`max${range}`] * oneFoot,
    delta,
    className,
  })

/** One of the four boxes of a structure. Those of the display are ticked while the lines aren't suppressed. */
function dimensionLines(use: 'Output' | 'Display', side: 'Interior' | 'Exterior') {
  const isOutput = use === 'Output'
  const name = `${side}DimensionLineSelector`
  const link = attribute(`${isOutput ? use : 'Suppress'}${side}DimensionLines`)
  const make = check(link, `kavri${use}${name}`, { on: isOutput, off: !isOutput })
  return () => {
    const box = make()
    box.control.id = `${use.toLowerCase()}${name}`
    return box
  }
}

/** What stands in a structure turns with it. */
const absoluteRotation: ShapeLink = {
  ...dimension(shapeDimensionName.rotation),
  onUpdate: (angle) => kavri.transactor.selectedShapesRotateAbsolute(Number(angle)),
}

const width = component('Width')

/** The controls of structures, of their walls and openings, and of stairs. */
export const structureSelectors = {
  StructureWidthSelector: within('WallWidth', width, 'kavriStructureWidthSelector'),
  StructureNewWidthSelector: within('WallWidth', component('NewWallWidth'), 'kavriStructureWidthSelector'),
  StructureWallOpeningWidthSelector: within(
    'WallOpeningWidth',
    width,
    'kavriStructureWallOpeningWidthSelector',
  ),
  StructureWindowWidthSelector: within('WindowWidth', width, 'kavriStructureWindowWidthSelector'),
  StructureDoorGarageWidthSelector: within('DoorGarageWidth', width, 'kavriWidthSelector'),
  StructureDoorGarageHeightSelector: within('DoorGarageHeight', component('Height'), 'kavriWidthSelector'),
  ExteriorWallLengthSelector: correctable(
    within('WallLength', component('ExteriorLength'), 'kavriExteriorWallLengthSelector', 'major'),
  ),
  InteriorWallLengthSelector: correctable(
    within('WallLength', component('InteriorLength'), 'kavriInteriorWallLengthSelector', 'major'),
  ),
  StairTreadDepthSelector: within('TreadDepth', attribute('TreadDepth'), 'kavriStairTreadDepthSelector'),
  StairTreadWidthSelector: within(
    'TreadWidth',
    attribute('TreadWidth'),
    'kavriStairTreadWidthSelector',
    'major',
  ),
  StructureShapeRotationSelector: degrees(absoluteRotation, 'kavriStructureShapeRotationSelector'),
  ComponentStrokeColorSelector: color(component('StrokeColor'), nls.core.color),
  StructureDoorGarageShowOverheadSelector: check(component('ShowOverhead'), 'kavriShowOverheadSelector', {
    on: 1,
    off: 0,
  }),
  PocketDoorFlipSelector: cycle(
    component('OpeningPosition'),
    'kavriPocketPositionSelector',
    nls.nlsPocketDoorFlipSelector,
    [true, false],
  ),
  OutputInteriorDimensionLineSelector: dimensionLines('Output', 'Interior'),
  OutputExteriorDimensionLineSelector: dimensionLines('Output', 'Exterior'),
  DisplayInteriorDimensionLineSelector: dimensionLines('Display', 'Interior'),
  DisplayExteriorDimensionLineSelector: dimensionLines('Display', 'Exterior'),
} as const
