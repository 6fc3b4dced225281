import { config, dialog, log, openExternal, send, setLanguageDirection } from '../../page/application'
import { close, find, startDialogPage } from '../../page/dialogPage'
import { asyncFunction } from '../../page/remote'
import { setLocale } from '../../utility/i18n'
import { OptionsWindow } from '../options/OptionsWindow'

/** While it waits, the page goes on: one that stands still would stay in front of the dialog. */
const showOpenDialog = asyncFunction('showOpenDialog')

startDialogPage()

new OptionsWindow(find('container'), {
  stores: config,
  isFolder: asyncFunction('isFolder'),
  chooseFolder: async (defaultPath) =>
    (await showOpenDialog({ defaultPath, properties: ['openDirectory'] }))?.[0],
  showMessageBox: dialog.showMessageBox,
  openExternal: (address) => openExternal(address).catch(log.error),
  announce: (options) => send('update-user-options', options),
  useEnglish() {
    setLocale('en-US', {})
    setLanguageDirection()
  },
  close,
})
