import { log, thisWindow, utility } from '../../page/application'
import { find, startDialogPage } from '../../page/dialogPage'
import { asyncFunction } from '../../page/remote'
import type { MessageBoxOptions } from '../../utility/remoteFunctions'
import { findKept } from '../handedDiagram'

const ICONS = { error: '!', warning: '!', question: '?', info: 'i' }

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

/** Its window has gone, and another drawing may lie behind the question. */
async function showDiagram(name: string): Promise<void> {
  const picture = find<HTMLImageElement>('diagram')
  picture.hidden = false
  const { text } = await findKept(name)
  picture.src = URL.createObjectURL(new Blob([text], { type: 'image/svg+xml' }))
}

if (diagram) showDiagram(diagram).catch(log.error)

buttons.forEach((text, index) => {
  const button = document.createElement('button')
  button.textContent = text
  button.className = index === defaultId ? 'default' : ''
  button.addEventListener('click', () => answerDialog(index))
  find('buttons').append(button)
  if (index === defaultId) button.focus()
})

const missing = document.body.offsetHeight - innerHeight
if (missing !== 0) thisWindow.setSize(outerWidth, outerHeight + missing)
