import { kavri } from '../kavri'
import { nls } from '../nls'
import type { AttributeName } from '../shape/attributes'
import {
  crosswalkStripeType as crosswalkStripes,
  DividerType,
  directionOfTravel,
  Limits,
  parkingStallType,
  type StripePattern,
  type SurfaceType,
  stripePattern,
  surfaceType,
  transitionType,
} from '../tenum'
import { attribute } from './adapters'
import { action, check, color, combo, count, cycle, degrees, length } from './kinds'

const { core, nlsLaneDividerSelector: dividerTexts } = nls
const INCHES = 12

/** A length between two of the limits, which are feet. */
const feet = (
  attributeName: AttributeName,
  min: number,
  max: number,
  className = `kavri${attributeName}Selector`,
) => length(attribute(attributeName), { min: min * INCHES, max: max * INCHES, delta: 'major', className })

const dividers = [
  { value: DividerType.raisedDepressed, label: dividerTexts.raisedDepressed },
  { value: DividerType.painted, label: dividerTexts.painted },
  { value: DividerType.twoWayLeftTurnLane, label: dividerTexts.twoWayLeftTurnLane },
  { value: DividerType.grass, label: dividerTexts.grass },
]
const noDivider = { value: DividerType.noDivider, label: dividerTexts.noDivider }

const pattern = (value: StripePattern, picture: string) => ({
  value,
  iconClass: `kavriStripePatternIcon kavriStripePatternIcon${picture}`,
})

const crosswalkStripe = (value: Exclude<keyof typeof crosswalkStripes, 'solid'>) => ({
  value: crosswalkStripes[value],
  label: nls.nlsCrosswalkStripeTypeSelector[value],
})

const stalls = (value: keyof typeof parkingStallType) => ({
  value: parkingStallType[value],
  label: nls.nlsParkingStallStyleSelector[value],
})

/** Another surface makes another street on the same path. Deletions take the keyboard to the drawing. */
function replaceStreet(surface: SurfaceType): void {
  const focused = document.activeElement
  kavri.transactor.replaceSelectedShapeWithStreet(surface)
  if (focused instanceof HTMLElement) focused.focus()
}

/** The controls of streets, their parts and the markings on them. */
export const streetSelectors = {
  // Streets
  StreetPrimaryColorSelector: color(attribute('PrimaryColor'), core.stripeColor, '#FFFFFF', 'transparent'),
  LaneCountSelector: count(attribute('LaneCount'), 'kavriLaneCountSelector', { min: 1, max: 20 }),
  LaneWidthSelector: feet(
    'LaneWidthDefault',
    Limits.minLaneWidth,
    Limits.maxLaneWidth,
    'kavriLaneWidthSelector',
  ),
  LaneDividerSelector: combo(attribute('DividerType'), 'kavriLaneDividerSelector', '', [
    noDivider,
    ...dividers,
  ]),
  StreetSurfaceTypeSelector: combo(
    { ...attribute('SurfaceType'), onUpdate: (surface) => replaceStreet(surface as SurfaceType) },
    'kavriStreetSurfaceTypeSelector',
    '',
    [
      { value: surfaceType.paved, label: core.paved },
      { value: surfaceType.gravel, label: core.gravel },
      { value: surfaceType.dirt, label: core.dirt },
    ],
  ),
  StreetTransitionTypeSelector: combo(attribute('TransitionType'), 'kavriStreetTransitionTypeSelector', '', [
    { value: transitionType.followAxis, label: core.transitionTypeStraight },
    { value: transitionType.offsetArc, label: core.transitionTypeCurved },
  ]),
  StreetClosedPathInflateButton: action(
    () => ({ label: core.makeLarger }),
    () => kavri.transactor.selectedStreetsInflate(10),
  ),
  StreetClosedPathDeflateButton: action(
    () => ({ label: core.makeSmaller }),
    () => kavri.transactor.selectedStreetsInflate(-10),
  ),

  // The selected lane, divider, shoulder or intersection
  StreetRegionWidthSelector: feet(
    'SelectedRegionWidth',
    Limits.minLaneWidth,
    Limits.maxLaneWidth,
    'kavriStreetRegionWidthSelector',
  ),
  DividerTypeSelector: combo(attribute('DividerType'), 'kavriLaneDividerSelector', '', dividers),
  DirectionOfTravelSelector: cycle(
    attribute('DirectionOfTravel'),
    'kavriDirectionOfTravelSelector',
    nls.nlsDirectionOfTravelSelector,
    [directionOfTravel.normal, directionOfTravel.notNormal],
  ),
  LaneDeleteButton: action(
    () => ({ label: nls.nlsLaneDeleteButton.removeLane }),
    () => kavri.transactor.selectedShapeSelectedComponentDelete(),
  ),
  ShowInteriorStripesButton: action(
    () => ({ label: core.interiorStripesShow }),
    () => kavri.transactor.selectedStreetInnerStripeVisibilityToggle(),
  ),
  OverpassButton: action(
    () => ({ label: core.makeOverpass }),
    () => kavri.transactor.selectedStreetOverpassToggle(),
  ),

  // Stripes
  StripePatternSelector: combo(
    attribute('StripePattern'),
    'kavriStripePatternSelector',
    nls.nlsStripePatternSelector.tooltip,
    [
      pattern(stripePattern.singleSolid, 'SingleSolid'),
      pattern(stripePattern.singleDash, 'SingleDash'),
      pattern(stripePattern.doubleSolid, 'DoubleSolid'),
      pattern(stripePattern.dashSolid, 'DashSolid'),
      pattern(stripePattern.solidDash, 'SolidDash'),
      pattern(stripePattern.circles, 'Circles'),
      pattern(stripePattern.doubleDash, 'DoubleDash'),
    ],
  ),
  StripeWidthSelector: length(attribute('StripeWidth'), {
    min: 0.1,
    max: Limits.maxLineWidth * INCHES,
    className: 'kavriStripeWidthSelector',
  }),
  StripeDashLengthSelector: feet('StripeDashLength', Limits.minStripeDashLength, Limits.maxStripeDashLength),
  StripeGapLengthSelector: feet('StripeGapLength', Limits.minStripeGapLength, Limits.maxStripeGapLength),

  // Crosswalks
  CrosswalkStripeTypeSelector: combo(
    attribute('StripeType'),
    'kavriCrosswalkStripeTypeSelector',
    nls.nlsCrosswalkStripeTypeSelector.tooltip,
    (['horizontal', 'vertical', 'dashed', 'zebra', 'ladder'] as const).map(crosswalkStripe),
  ),
  CrosswalkWidthSelector: feet(
    'Width',
    Limits.minCrosswalkWidth,
    Limits.maxCrosswalkWidth,
    'kavriCrosswalkWidthSelector',
  ),
  SnapToStreetSelector() {
    const box = check(attribute('SnapToStreet'), 'SnapToStreetSelector')()
    box.control.id = 'snapToStreetSelector'
    return box
  },

  // Parking stalls
  ParkingStallStyleSelector: combo(
    attribute('StallType'),
    'kavriParkingStallStyleSelector',
    '',
    (['standard', 'parallel1', 'parallel2'] as const).map(stalls),
  ),
  ParkingStallCountSelector: count(attribute('StallCount'), 'kavriStallCountSelector', { min: 1, max: 500 }),
  ParkingStallShapeRotationSelector: degrees(attribute('StallAngle'), 'kavriParkingStallShapeAngleSelector'),
  ParkingStallWidthSelector: feet(
    'StallWidth',
    Limits.minStallWidth,
    Limits.maxStallWidth,
    'kavriParkingStallWidthSelector',
  ),
  ParkingStallLengthSelector: feet(
    'StallLength',
    Limits.minStallLength,
    Limits.maxStallLength,
    'kavriParkingStallLengthSelector',
  ),
} as const
