import type { GeomPoint } from '../../../utility/GeomPoint'

/** Two ends of streets that a transition joins; `End` is true for the start of the street. */
export interface TransitionRequest {
  startStreetKey: number
  startPoint: GeomPoint
  startEnd: boolean
  stopStreetKey: number
  stopPoint: GeomPoint
  stopEnd: boolean
}

/** Transitions are built on streets and register here what makes them. */
export const transitionMaker: { create?(request: TransitionRequest): SVGElement } = {}
