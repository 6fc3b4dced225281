export const TRANSITION_AREA = 'transitionArea'

/** Keys of the metadata besides those that streets have too. */
export const META = {
  streetStart: 'streetStart',
  streetStartEnd: 'streetStartEnd',
  streetStop: 'streetStop',
  streetStopEnd: 'streetStopEnd',
  stripeConnections: 'stripeConnections',
  stripeStatus: 'stripeStatus',
  stripes: 'stripes',
  transitionType: 'transitionType',
} as const
