/*
 * Reads shape properties and finds their setters by name at run time. The interface fixes which
 * names exist and what type each carries; the exported functions put get or set before such a name
 * and look the method up on the agent, so one caller can handle shapes of different classes. A
 * shape without the method yields undefined instead of an error.
 */
import type { MapConfiguration } from '../mapping/services'
import type { GeoLocation } from '../mapping/UtilityGis'
import type { TriangulatedPoint } from '../measuring/triangulation'
import type { Association } from '../symbols/evidence'
import type { DataRow } from '../symbols/rows'
import type { ShapeAgent } from './types'

/**
 * Properties that are changed by their name: what a shape reads with `getLineWidth` it takes with
 * `setLineWidth`. Shapes have those that make sense for them. Lengths are inches, angles degrees.
 */
export interface ShapeAttributes {
  AngleMeasurementAngle: number
  AngleMeasurementRotation: number
  DividerType: number
  EvidenceTextSize: number
  ExteriorLength: number
  Height: number
  InsideGapWidth: number
  InsideStripeWidth: number
  InteriorLength: number
  IntervalWidth: number
  LaneCount: number
  LaneWidthDefault: number
  LineWidth: number
  MapOpacity: number
  NewWallWidth: number
  OutsideStripeWidth: number
  Rotation: number
  SelectedRegionWidth: number
  StallAngle: number
  StallCount: number
  StallLength: number
  StallWidth: number
  StationLength: number
  StripeDashLength: number
  StripeGapLength: number
  StripeWidth: number
  TerminatorWidth: number
  TextSize: number
  TransitionLengthFactor: number
  Transparency: number
  TreadDepth: number
  TreadWidth: number
  VehicleDataTextSize: number
  Width: number

  /**
   * Typed as text, yet a getter may have none to give: getFillColor in Appearance returns
   * undefined when neither the element nor those around it carry a fill.
   */
  AutoTextSizeRule: string
  BoxType: string
  Description: string
  DirectionOfTravel: string
  FillColor: string
  Name: string
  OpeningPosition: string
  OutputOption: string
  PrimaryColor: string
  StallType: string
  StripeColor: string
  StripePattern: string
  StripeType: string
  StrokeColor: string
  StrokePattern: string
  SurfaceType: string
  TapeColor: string
  TerminatorStyle: string
  TerminatorType: string
  TextColor: string
  TextContent: string
  TextHorizontalAlignment: string
  TextVerticalAlignment: string
  TransitionType: string
  VIN: string

  AlignToGrid: boolean
  /**
   * Abilities derives this from getRingNextSymbolName and declares no setter beside it, so a name
   * in this list can be readable without being settable.
   */
  CanRing: boolean
  Hidden: boolean
  OutputExteriorDimensionLines: boolean
  OutputInteriorDimensionLines: boolean
  AutoNumber: boolean
  PreserveAspectRatio: boolean
  ShowBaseline: boolean
  ShowDirection: boolean
  ShowInterval: boolean
  ShowLength: boolean
  ShowOverhead: boolean
  ShowVIN: boolean
  ShowVehicleData: boolean
  ShowVehicleDataText: boolean
  SnapToStreet: boolean
  SuppressExteriorDimensionLines: boolean
  SuppressInteriorDimensionLines: boolean
  SuppressMap: boolean
  TextBold: boolean
  TextItalic: boolean
  TextUnderline: boolean

  // Records
  Data: readonly DataRow[]
  EvidenceItemAssocArray: readonly Association[]
  Location: GeoLocation
  MapConfiguration: MapConfiguration
  Markers: unknown
  Measurements: readonly TriangulatedPoint[]
  TextPosition: number
  Visibility: readonly (number | 'all')[]
}

/**
 * Renaming a key here without its get and set methods still compiles, because the method name is
 * put together as a string; reads then give undefined.
 */
export type AttributeName = keyof ShapeAttributes

type Getter = (...args: unknown[]) => unknown

/**
 * Looks through the prototype chain too, so class methods are found. The function comes back
 * unbound: readAttribute supplies the agent with call, and a caller of attributeSetter has to do
 * the same.
 */
function operation(agent: ShapeAgent, name: string): Getter | undefined {
  const found: unknown = Reflect.get(agent, name)
  return typeof found === 'function' ? (found as Getter) : undefined
}

/** Nothing for a shape that lacks the attribute. */
export function readAttribute(agent: ShapeAgent, name: AttributeName): unknown {
  return operation(agent, `get${name}`)?.call(agent)
}

/** What sets the attribute of the shape. */
export const attributeSetter = (agent: ShapeAgent, name: AttributeName): Getter | undefined =>
  operation(agent, `set${name}`)
