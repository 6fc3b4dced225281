import { initializeProcess, setLanguageDirection, thisWindow, utility } from '../../page/application'
import { asyncFunction } from '../../page/remote'
import type { MessageBoxOptions } from '../../utility/remoteFunctions'

const ICONS = { error: '!', question: '?', info: 'i' }

const answerDialog = asyncFunction('answerDialog')
const find = (id: string) => document.getElementById(id)!

initializeProcess()
setLanguageDirection()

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

window.addEventListener('keydown', ({ key }) => {
  if (key === 'Escape') thisWindow.close()
})

const missing = document.body.offsetHeight - innerHeight
if (missing !== 0) thisWindow.setSize(outerWidth, outerHeight + missing)
