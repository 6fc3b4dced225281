/*
 * Starts the editor inside windows, forms and tabs of a host page, and checks that the two get
 * along: keys, focus, form fields and visibility. `startIn` puts a form into the page, the given
 * element into the form and the editor into that, then waits until the editor is ready. Most tests
 * then work through real clicks and keys, since it matters which of the two gets an event first.
 */
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createEditor, hostConfig } from '../editor/host.testing'
import { kavri } from '../kavri'
import { drawWith, samples } from '../shape/samples.testing'
import { ConfirmDialog } from '../ui'

const find = <E extends HTMLElement = HTMLElement>(selector: string) => document.querySelector<E>(selector)!

/** Starts the editor in a window of the page, which belongs to a form. */
async function startIn(around: HTMLElement) {
  const editor = createEditor()
  const form = document.body.appendChild(document.createElement('form'))
  // These two controls come first in the form; the test that looks for stray fields skips them by
  // their position.
  form.innerHTML = '<input name="case" value="7"><button>Send</button>'
  form.append(around)
  around.append(editor.domNode)
  editor.domNode.style.cssText = 'position: relative; height: 500px'
  // `showModal` throws for a dialog that isn't in the document, so this follows the appending.
  if (around instanceof HTMLDialogElement) around.showModal()
  editor.startup(hostConfig)
  await expect.poll(() => find('#kavri-overlay').checkVisibility()).toBe(false)
  return { editor, form }
}

function modalDialog(): HTMLElement {
  const dialog = document.createElement('dialog')
  dialog.style.cssText = 'width: 900px; max-width: none'
  return dialog
}

/** As libraries make them: in the middle by a transformation, and with the focus held inside. */
function heldDialog(): HTMLElement {
  const dialog = document.createElement('div')
  dialog.role = 'dialog'
  // Makes the element focusable by script, which `hold` needs.
  dialog.tabIndex = -1
  // A transformed element is what `position: fixed` inside it refers to, in place of the browser
  // window. Dialogs of the editor within it must reckon with that.
  dialog.style.cssText =
    'position: fixed; left: 50%; top: 50%; transform: translate(-50%, -50%); width: 900px; overflow: auto'
  const hold = ({ target }: FocusEvent) => {
    // The listener sits on the document and outlives the dialog; it takes itself off at the first
    // change of focus after the dialog has gone.
    if (!dialog.isConnected) document.removeEventListener('focusin', hold)
    else if (!dialog.contains(target as Node)) dialog.focus()
  }
  document.addEventListener('focusin', hold)
  // An Escape that the editor lets through closes the window, as the browser does by itself for a
  // modal dialog.
  dialog.addEventListener('keydown', ({ key }) => key === 'Escape' && dialog.remove())
  return dialog
}

test.each([
  ['a modal dialog', modalDialog],
  ['a window that keeps the focus', heldDialog],
])('in %s one draws, types and leaves as elsewhere', async (_, make) => {
  const around = make()
  const { editor } = await startIn(around)
  const isOpen = () => around.checkVisibility()
  kavri.diagramManager.shapeSelectById(drawWith('rect').id)

  await userEvent.click(find('.kvrActionBtn'))
  const width = find<HTMLInputElement>('.kavriLineWidthSelector [role=spinbutton]')
  await userEvent.click(width)
  await userEvent.keyboard('7in{Enter}')
  expect(width.value).toBe('7 in')
  const [dialog, frame] = [find('.kavriPropertyDialog'), around].map((node) => node.getBoundingClientRect())
  expect(dialog!.left >= frame!.left && dialog!.bottom <= frame!.bottom).toBe(true)
  // The first Escape belongs to the properties; the window around them has to stay.
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => find('.kavriPropertyDialog').checkVisibility()).toBe(false)

  await userEvent.click(find('#kvr-tbar-btn-exportImage'))
  // Escape goes to the element with the focus, so the test waits until that is inside the export
  // dialog.
  await expect.poll(() => document.activeElement!.closest('.kavriDialog')).not.toBeNull()
  await userEvent.keyboard('{Escape}')
  editor.executeCommand('draw_line')
  find('#kavri-editor-main').focus()
  await userEvent.keyboard('{Escape}')
  // Escape has ended the drawing of the line, which shows in the cursor, and has not reached the
  // window. The next one finds nothing to end in the editor and closes the window.
  expect([isOpen(), find('#kvr-svgroot').getAttribute('cursor')]).toEqual([true, null])
  await userEvent.keyboard('{Escape}')
  expect(isOpen()).toBe(false)
})

test('a form around the editor gets nothing of it, and is sent by none of its keys', async () => {
  const { editor, form } = await startIn(heldDialog())
  let isSent = false
  form.addEventListener('submit', (event) => {
    // Sending the form would load another page and end the test.
    event.preventDefault()
    isSent = true
  })
  await userEvent.click(find('#symbols-layer'))
  await userEvent.click(find('#kavri-symbols-search-box input'))
  // Enter in a text field normally sends the form that the field belongs to.
  await userEvent.keyboard('car{Enter}')
  await expect.poll(() => find('.symbol-action-dropdown button')).not.toBeNull()
  const strangers = new Set<string>()
  const look = () => {
    // `form.elements` lists the controls that belong to the form, wherever they were added. A
    // fieldset is listed too but sends no value. The set drops repeats from one sample to the
    // next.
    for (const { localName, outerHTML } of Array.from(form.elements).slice(2))
      if (localName !== 'fieldset') strangers.add(outerHTML)
  }
  for (const place of Object.values(samples)) {
    kavri.diagramManager.shapesUnselectAll()
    kavri.diagramManager.shapeSelectById(place().id)
    editor.executeCommand('editProperties')
    look()
  }
  editor.executeCommand('printDiagram')
  look()
  expect([[...strangers], isSent]).toEqual([[], false])
})

test('in a page with tabs, the properties go and come with the tab of the drawing', async () => {
  const tab = document.createElement('section')
  await startIn(tab)
  kavri.diagramManager.shapeSelectById(drawWith('rect').id)
  await userEvent.click(find('.kvrActionBtn'))
  // Without this option an element with `visibility: hidden` would count as shown.
  const isShown = () => find('.kavriPropertyDialog').checkVisibility({ visibilityProperty: true })
  await expect.poll(isShown).toBe(true)
  tab.hidden = true
  await expect.poll(isShown).toBe(false)
  tab.hidden = false
  await expect.poll(isShown).toBe(true)
})

test('a dialog and a page that both keep the focus come to an end', async () => {
  document.body.innerHTML = '<div id="page"><input /></div>'
  // Pulls the focus back as soon as it goes elsewhere, while the dialog wants to keep it as well.
  const hold = ({ target }: FocusEvent) =>
    find('#page').contains(target as Node) || find('#page input').focus()
  document.addEventListener('focusin', hold)
  const dialog = new ConfirmDialog({ duration: 0 })
  void dialog.present()
  // If both sides went on answering each other, `present` wouldn't return. The dialog has to give
  // in, and the page keeps the focus.
  expect(document.activeElement).toBe(find('#page input'))
  document.removeEventListener('focusin', hold)
  dialog.destroy()
})
