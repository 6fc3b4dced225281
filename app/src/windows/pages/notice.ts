import { initializeProcess, setLanguageDirection } from '../../page/application'

initializeProcess()
setLanguageDirection()
