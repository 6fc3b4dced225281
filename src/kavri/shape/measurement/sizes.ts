import type { PointsToUnits } from '../ShapeBase'

// The lines and letters of measurements are as large on the screen at every zoom.

export const labelSize = (toUserUnits: PointsToUnits) => toUserUnits(8, 10)
export const lineWidth = (toUserUnits: PointsToUnits) => toUserUnits(0.5, 1)
