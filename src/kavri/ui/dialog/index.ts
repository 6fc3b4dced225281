export { ConfirmDialog, type ConfirmDialogOptions } from './ConfirmDialog'
export {
  type Content,
  Dialog,
  type DialogOptions,
  type DialogPosition,
  type VisibleArea,
} from './Dialog'
export { ErrorDialog } from './ErrorDialog'
