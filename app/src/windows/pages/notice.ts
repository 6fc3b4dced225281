/*
 * Runs a dialog page whose button has the focus and closes it.
 */
import { close, find, startDialogPage } from '../../page/dialogPage'

startDialogPage()

find('close').addEventListener('click', close)
find('close').focus()
