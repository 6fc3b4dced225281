import { find, startDialogPage } from '../../page/dialogPage'
import { asyncFunction } from '../../page/remote'

const LINES = 1000

const getLogTail = asyncFunction('getLogTail')
const showLogFile = asyncFunction('showLogFile')
const setClipboard = asyncFunction('setClipboard')

startDialogPage()

const text = find<HTMLTextAreaElement>('log')

find('file').addEventListener('click', () => {
  showLogFile()
})
find('copy').addEventListener('click', () => {
  setClipboard({ type: 'text', value: text.value })
})

text.value = await getLogTail(LINES)
text.scrollTop = text.scrollHeight
