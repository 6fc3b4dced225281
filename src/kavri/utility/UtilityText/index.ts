export * from './autoSize'
export * from './lines'
export * from './measure'
