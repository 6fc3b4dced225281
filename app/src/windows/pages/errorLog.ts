import { initializeProcess, setLanguageDirection } from '../../page/application'
import { asyncFunction } from '../../page/remote'

const LINES = 1000

const getLogTail = asyncFunction('getLogTail')
const showLogFile = asyncFunction('showLogFile')
const setClipboard = asyncFunction('setClipboard')

initializeProcess()
setLanguageDirection()

const text = document.getElementById('log') as HTMLTextAreaElement

document.getElementById('file')!.addEventListener('click', () => {
  showLogFile()
})
document.getElementById('copy')!.addEventListener('click', () => {
  setClipboard({ type: 'text', value: text.value })
})

text.value = await getLogTail(LINES)
text.scrollTop = text.scrollHeight
