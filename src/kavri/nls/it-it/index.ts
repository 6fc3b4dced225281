export * from './core'
export * from './errorMessages'
export * from './panes'
export * from './widgets'
