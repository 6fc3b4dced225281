export { ConfirmDialog, type ConfirmDialogOptions } from './ConfirmDialog'
export {
  type Content,
  Dialog,
  type DialogOptions,
  type DialogPosition,
} from './Dialog'
export { ErrorDialog } from './ErrorDialog'
