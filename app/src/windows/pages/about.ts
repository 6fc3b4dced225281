import { i18n, openExternal, utility } from '../../page/application'
import { close, find, startDialogPage } from '../../page/dialogPage'

startDialogPage()

const version = utility.appVersion
find('version').textContent = utility.is64Bit ? i18n('%s (64-bit)', version) : i18n('%s (32-bit)', version)

window.addEventListener('click', async (event) => {
  event.preventDefault()
  if (event.target instanceof HTMLAnchorElement) await openExternal(event.target.href)
  close()
})
window.addEventListener('blur', close)
