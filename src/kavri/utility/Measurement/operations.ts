export * from './format'
export * from './parse'
export * from './scene'
export * from './units'
