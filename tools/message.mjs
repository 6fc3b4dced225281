// @ts-check
import { spawn } from 'node:child_process'
import { findOnPath } from './browser.mjs'

const { platform, env } = process

/**
 * What shows a text on this system without a browser, the best first.
 * @param {string} title @param {string} text @returns {string[][]}
 */
function listCommands(title, text) {
  if (platform === 'win32') {
    const popup = '(New-Object -ComObject WScript.Shell).Popup($env:MESSAGE, 0, "", 16)'
    return [
      ['msg', env.SESSIONNAME ?? env.USERNAME ?? '', text],
      ['powershell', '-NoProfile', '-Command', popup],
    ]
  }
  if (platform === 'darwin')
    return [['osascript', '-e', `display alert ${JSON.stringify(title)} message ${JSON.stringify(text)}`]]
  // Not all of them break lines.
  const lines = text.replaceAll('. ', '.\n')
  return [
    ['zenity', '--error', '--no-markup', `--title=${title}`, `--text=${lines}`],
    ['kdialog', '--title', title, '--error', text],
    ['notify-send', '--urgency=critical', title, text],
    ['xmessage', '-center', '-title', title, lines],
  ]
}

/**
 * Tells the user something while there is no window, also one without a terminal. It stays when the program ends.
 * @param {string} title @param {string} text
 * @returns {import('node:child_process').ChildProcess | undefined} what shows it, if the system has something
 */
export function showMessage(title, text) {
  const command = listCommands(title, text).find(([name]) => findOnPath([name]).length > 0)
  if (!command) return undefined
  const [program, ...args] = command
  const settings = { ...env, MESSAGE: text }
  const child = spawn(program, args, { detached: true, stdio: 'ignore', windowsHide: true, env: settings })
  child.on('error', () => {})
  child.unref()
  return child
}
