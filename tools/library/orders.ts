/** What `record.mjs` asks the editor to make. */
export type Order =
  | {
      kind: 'street'
      /** With a "Z" at its end it is a ring. */
      axis: string
      lanes: number
      surface?: 'gravel' | 'dirt'
      isOneWay?: boolean
      divider?: string
      centreLine?: 'doublesolid'
      atBothSides?: 'shoulder' | 'bikeLane'
    }
  | { kind: 'crosswalk'; axis: string; type?: 'vertical' | 'ladder' }
  | { kind: 'stairs' | 'counterTop'; axis: string }
  /** Eight feet and a half wide; the angle is that to the row. */
  | { kind: 'parkingStalls'; axis: string; type?: 'parallel2'; angle?: number }
  | { kind: 'number'; frame: 'callout' | 'circle' | 'ellipse' | 'rectangle' }
  /** A shape with no more than its lasting parts: the editor adds those that it derives. */
  | { kind: 'bare'; markup: string }
