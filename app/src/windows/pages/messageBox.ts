/*
 * Fills a dialog page with the text, icon and buttons from its window's data and answers with the
 * index of the button that is clicked. If a diagram id comes along, its text is fetched at once,
 * so that it is already in the page when the program goes and can be offered for download. The
 * height is fitted last, once the buttons are in place.
 */
import { i18n, log, thisWindow, utility } from '../../page/application'
import { find, startDialogPage } from '../../page/dialogPage'
import { offerDownload } from '../../page/programGone'
import { asyncFunction } from '../../page/remote'
import { on } from '../../runtime/bridge'
import type { MessageBoxOptions } from '../../utility/remoteFunctions'
import { findKept, type KeptDiagram } from '../handedDiagram'

const ICONS = { error: '!', warning: '!', question: '?', info: 'i' }

/** Pixels that it needs besides. */
const ROOM_FOR_OFFER = 240

const answerDialog = asyncFunction('answerDialog')

startDialogPage()

const {
  type = 'info',
  buttons,
  defaultId = 0,
  title,
  message,
  detail,
  diagram,
} = utility.data as MessageBoxOptions

if (title) document.title = title
find('message').textContent = message
find('detail').textContent = detail ?? ''
find('icon').textContent = ICONS[type]
find('icon').className = type

/** Its window has gone: if the program goes, too, nobody else has it. */
async function holdDiagram(id: string): Promise<void> {
  const { text, file } = await findKept<KeptDiagram>(id)
  on('program-gone', () => {
    resizeTo(outerWidth, outerHeight + ROOM_FOR_OFFER)
    offerDownload(text, file.name ?? `${i18n('diagram')}.svg`)
    return true
  })
}

if (diagram) holdDiagram(diagram).catch(log.error)

buttons.forEach((text, index) => {
  const button = document.createElement('button')
  button.textContent = text
  button.className = index === defaultId ? 'default' : ''
  button.addEventListener('click', () => answerDialog(index))
  find('buttons').append(button)
  if (index === defaultId) button.focus()
})

/**
 * Positive when the content is taller than the view, negative when shorter: 180 in a view of 150
 * adds 30.
 */
const missing = document.body.offsetHeight - innerHeight
if (missing !== 0) thisWindow.setSize(outerWidth, outerHeight + missing)
