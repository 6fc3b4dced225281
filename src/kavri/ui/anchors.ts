/** Names that several modules know an element by, and style sheets and host pages too. */
export const anchors = {
  editor: 'kavriEditor',
  dialog: 'kavriDialog',
  propertyUI: 'kavriPropertyUI',
  messageToaster: 'kavri-msg-toaster',
} as const
