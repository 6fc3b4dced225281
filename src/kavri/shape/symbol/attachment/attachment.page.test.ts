/*
 * Runs attachment icons through a test drawing that is opened anew for each test and gets one
 * icon, for file 'a', by a published command. The tests then change the list of available files or
 * the output options, and look at the icons in the document or at the stored text.
 */
import '../../allShapes'
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { type AttachmentType, Topic } from '../../../tenum'
import { publish, subscribe } from '../../../topic'
import { serializeShapes } from '../../../utility/UtilitySvg'
import { createAttachmentShape } from './create'

const icons = () => kavri.diagramManager.findAttachmentShapes()

beforeEach(() => {
  openTestDrawing()
  // The list has to be set before the command, which names the file by its id alone and carries no
  // label.
  kavri.availableAttachments = [{ id: 'a', label: 'Statement' }]
  publish(Topic.cmdAddDocumentAttachment, { id: 'a' })
})

test('a double click asks the host to show the file', () => {
  const asked: unknown[] = []
  subscribe(Topic.showAttachment, (id) => void asked.push(id))
  kavri.diagramManager.shapeNotifyMouseDblClick({}, icons()[0].id)
  expect(asked).toEqual(['a'])
})

test('outputs may hide icons, or leave them out', () => {
  const icon = (includeAttachments: boolean) =>
    /<g kvr-agent="documentAttachment".*?>/.exec(storedText({ includeAttachments }))![0]
  // Leaving attachments out still writes the icon's element, but with display "none".
  expect([true, false].map((isIncluded) => icon(isIncluded).includes('display="none"'))).toEqual([
    false,
    true,
  ])
  expect(storedText({ excludeExternalLinks: true })).not.toContain('Statement')
})

test('the icon of a withdrawn file is neither pasted nor loaded, unless the host has said nothing', () => {
  // Both forms are taken while the file is still listed, so that they contain the icon.
  const [stored, value] = [storedText(), serializeShapes(icons())]
  kavri.availableAttachments = []
  kavri.diagramManager.diagramLoad(stored)
  kavri.transactor.pasteClipboardContent({ type: 'shapes', value }, 1)
  expect(icons()).toEqual([])
  // An empty list withdraws the file, whereas undefined says nothing about it: the same stored
  // text now brings the icon back, without a display attribute.
  kavri.availableAttachments = undefined
  kavri.diagramManager.diagramLoad(stored)
  expect(icons().map((icon) => icon.getAttribute('display'))).toEqual([null])
})

test('an undo brings no old label back', () => {
  // The move gives the undo a step from before the relabelling, when the label was still
  // 'Statement'.
  kavri.transactor.selectedShapesOffset(10, 0)
  kavri.availableAttachments = [{ id: 'a', label: 'Report' }]
  kavri.diagramManager.updateAttachments()
  kavri.transactor.transactionUndo()
  expect(icons().map(({ textContent }) => textContent)).toEqual(['Report'])
})

test('there are three kinds', () => {
  expect(() => createAttachmentShape('sound' as AttachmentType)).toThrow('Invalid attachment type: sound')
})
