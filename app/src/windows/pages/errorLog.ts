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

// On a full or read-only disk there may be no file.
text.value = await getLogTail(LINES).catch((error: Error) => error.message)
text.scrollTop = text.scrollHeight
