import {
  i18n,
  initializeProcess,
  openExternal,
  setLanguageDirection,
  thisWindow,
  utility,
} from '../../page/application'

initializeProcess()
setLanguageDirection()

const version = utility.appVersion
document.getElementById('version')!.textContent = utility.is64Bit
  ? i18n('%s (64-bit)', version)
  : i18n('%s (32-bit)', version)

window.addEventListener('click', async (event) => {
  event.preventDefault()
  if (event.target instanceof HTMLAnchorElement) await openExternal(event.target.href)
  thisWindow.close()
})
window.addEventListener('blur', () => thisWindow.close())
