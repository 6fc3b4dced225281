import styles from '../kavri/theme/kavri.css?inline'
import { findOwnScript, readGlobalName } from './loadEngine'
import { publishEditor } from './publishEditor'

/** The engine in one script, style sheets and pictures included. */
const script = findOwnScript()
const style = document.createElement('style')
style.textContent = styles
document.head.append(style)
publishEditor(readGlobalName(script), script.src)
