/**
 * Ids and classes by which style sheets, host pages and tests find the editor's parts, besides those of
 * the constants' group `id`. They never change.
 */
export const anchors = {
  // Classes
  editor: 'kavriEditor',
  noSelect: 'kvr-no-select',
  hidden: 'hidden',
  dialog: 'kavriDialog',
  propertyUI: 'kavriPropertyUI',
  // Ids
  editorMain: 'kavri-editor-main',
  overlay: 'kavri-overlay',
  overlaySpinner: 'kavri-overlay-spinner',
  overlayMessage: 'kavri-overlay-message',
  startupMessage: 'kavri-overlay-startup-message',
  startupMessageTitle: 'kavri-overlay-startup-message-title',
  startupMessageSummary: 'kavri-overlay-startup-message-summary',
  startupMessageDetail: 'kavri-overlay-startup-message-detail',
  messageToaster: 'kavri-msg-toaster',
  toolbar: 'kavri-toolbar',
} as const
