import { html, nothing } from 'lit-html'
import { format, nls } from '../../nls'
import { id, Limits, Topic } from '../../tenum'
import { publish } from '../../topic'
import { type Content, ErrorDialog, registry } from '../../ui'
import { createError } from '../../utility/Utility'

function show(dialogId: string, title: string, content: Content): void {
  const existing = registry.byId(dialogId)
  const dialog = existing instanceof ErrorDialog ? existing : new ErrorDialog({ id: dialogId, title })
  dialog.content = content
  void dialog.present()
}

/** Says which file wasn't loaded, and why. */
export function showLoadFailure(fileName: string, reason = '', detail = ''): void {
  const { diagramLoadFailTitle, diagramLoadError } = nls.errorMessages
  const line = (text: string) => (text ? html`<br />${text}` : nothing)
  const content = html`${format(diagramLoadError, { file: fileName })}${line(reason)}
  ${detail ? html`<br /><br />${detail}` : nothing}`
  show(id.loadFailureDialog, diagramLoadFailTitle, content)
}

/** The files that can be read. The user is told which others are too large. */
export function acceptFiles(given: readonly unknown[]): File[] {
  const files = given.filter((file) => file instanceof File)
  const size = Limits.maxFileLoadSizeInMb
  const tooLarge = files.filter((file) => file.size > size * 1024 ** 2)
  if (tooLarge.length) {
    const names = tooLarge.map(({ name }) => name).join(', ')
    showLoadFailure(names, '', format(nls.errorMessages.diagramSizeError, { size }))
  }
  return files.filter((file) => !tooLarge.includes(file))
}

export function showInvalidCasebook(): void {
  const message = nls.errorMessages.mobileCaseBookParseError1350
  publish(Topic.exceptionOccurred, createError(message, 1350), 1350, message, undefined, true)
  show(id.invalidCasebookDialog, nls.core.invalidDiagram, nls.core.invalidDiagramMsg)
}
