export * from './PaperSizes'
export { type PrintOptions, PrintOptionsDialog } from './PrintOptionsDialog'
