/*
 * Gives each dimension name a pair of functions, one that reads and one that writes, so that a
 * caller needs only the name.
 */
import type { Dimensions } from './types'

interface Turnable {
  getRotation(): number
  setRotation(degrees: number): void
}

interface Box extends Turnable {
  getWidth(): number
  setWidth(width: number): void
  getHeight(): number
  setHeight(height: number): void
}

export function rotationDimension(shape: Turnable): Dimensions {
  return { rotation: [() => shape.getRotation(), (degrees) => shape.setRotation(degrees)] }
}

/** Width, height and rotation. */
export function boxDimensions(shape: Box): Dimensions {
  // The arrow functions call through the shape, which keeps its methods bound to it.
  return {
    width: [() => shape.getWidth(), (width) => shape.setWidth(width)],
    height: [() => shape.getHeight(), (height) => shape.setHeight(height)],
    ...rotationDimension(shape),
  }
}
