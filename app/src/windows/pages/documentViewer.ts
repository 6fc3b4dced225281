import { utility } from '../../page/application'
import { startDialogPage } from '../../page/dialogPage'

startDialogPage()

const { title, path } = utility.data as { title: string; path: string }
const frame = document.createElement('iframe')
document.title = frame.title = title
// The viewer's page list would take the width of a narrow window.
frame.src = `${path}#navpanes=0`
document.body.append(frame)
