/*
 * Sends a file to the editor's import command if its MIME type matches the pattern for pictures,
 * and otherwise opens a dialog about the picture formats.
 */
import { nls } from '../../nls'
import { id, imageFileTypeRegEx } from '../../tenum'
import { Dialog, registry } from '../../ui'
import type { ToolbarEditor } from './entries'

/** Imports a picture, or says which files are pictures. */
export function importImage(editor: ToolbarEditor, file: File): void {
  if (imageFileTypeRegEx.test(file.type)) editor.executeCommand('importImageFile', file)
  else showPictureTypes()
}

/** For a picture that can't be imported. */
export function showPictureTypes(): void {
  void formatDialog().present()
}

function formatDialog(): Dialog {
  const existing = registry.byId(id.imageFormatDialog)
  // The dialog is reused while the registry holds it, so a second failure doesn't create another
  // widget with the same id.
  if (existing instanceof Dialog) return existing
  const content = document.createElement('div')
  content.style.width = '300px'
  content.innerHTML = nls.nlsToolbar.imageFormatError
  return new Dialog({ id: id.imageFormatDialog, title: nls.nlsToolbar.imageFormatTitle, content })
}
