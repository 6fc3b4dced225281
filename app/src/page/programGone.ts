/*
 * Covers the page with an alert box that hands the user the diagram text in two ways: as a
 * download link and as a copy button. The box is built from detached elements and put into the
 * document in one go at the end. The text and name come in as arguments and stay in the page's
 * memory, so the link needs no answer from the program.
 */
import { workAlone } from '../runtime/bridge'
import { clipboardActions } from '../runtime/clipboardPage'
import { i18n } from '../utility/i18n'

/** Above all that the editor shows. */
const COVER =
  'position: fixed; inset: 0; z-index: 2147483647; display: grid; place-items: center; background: #0006'
const BOX =
  'max-width: 440px; padding: 20px; border-radius: 6px; background: #fff; color: #1f2a37; font: 13px/1.45 sans-serif; box-shadow: 0 8px 30px #0006'
const BUTTON =
  'display: inline-block; padding: 6px 14px; border: 0; border-radius: 4px; font: inherit; background: #1d5fa8; color: #fff; text-decoration: none'

/** The program has ended, and only this page has the diagram: its user can take it along without the program. */
export function offerDownload(text: string, name: string): void {
  workAlone()
  const cover = document.createElement('div')
  const box = cover.appendChild(document.createElement('div'))
  const link = document.createElement('a')
  const copy = document.createElement('button')
  cover.style.cssText = COVER
  box.style.cssText = BOX
  link.style.cssText = copy.style.cssText = BUTTON
  box.role = 'alertdialog'
  // Appends at once, so the order of the calls is the order in the box; textContent shows the
  // content as plain text, never as markup.
  const add = (tag: string, content: string) =>
    Object.assign(box.appendChild(document.createElement(tag)), { textContent: content })
  add('strong', i18n('The program has ended.'))
  add(
    'p',
    i18n(
      'This window still has your diagram, which is in no file. Download it, start the program again, and load it there.',
    ),
  )
  link.href = URL.createObjectURL(new Blob([text], { type: 'image/svg+xml' }))
  // With this attribute the browser saves the blob under the name instead of opening it in place
  // of the page.
  link.download = name
  link.textContent = i18n('Download')
  box.append(link)
  add(
    'p',
    i18n(
      'Does your office forbid downloads? Then copy the diagram, paste it into a text editor, and save that under the name "%s".',
      name,
    ),
  )
  copy.textContent = i18n('Copy')
  copy.onclick = () => clipboardActions.writeText('text/plain', text)
  box.append(copy)
  document.body.append(cover)
  // Only an element in the document can take the focus, so this comes after the append.
  link.focus()
}
