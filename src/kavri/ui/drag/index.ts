export { type DragAvatar, type DragItem, type DragSource, type DragState, dragManager } from './DragManager'
export { DropTarget } from './DropTarget'
export { ItemSource } from './ItemSource'
export { Signal } from './Signal'
