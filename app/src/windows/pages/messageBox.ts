import { thisWindow, utility } from '../../page/application'
import { find, startDialogPage } from '../../page/dialogPage'
import { asyncFunction } from '../../page/remote'
import type { MessageBoxOptions } from '../../utility/remoteFunctions'

const ICONS = { error: '!', warning: '!', question: '?', info: 'i' }

const answerDialog = asyncFunction('answerDialog')

startDialogPage()

const { type = 'info', buttons, defaultId = 0, title, message, detail } = utility.data as MessageBoxOptions

if (title) document.title = title
find('message').textContent = message
find('detail').textContent = detail ?? ''
find('icon').textContent = ICONS[type]
find('icon').className = type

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
