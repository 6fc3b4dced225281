// @ts-check
import { spawn } from 'node:child_process'

/**
 * A screen that nobody sees, of 1280 by 1024 pixels, for this process and what it starts.
 * @returns {Promise<import('node:child_process').ChildProcess | undefined>} nothing where it can't be had
 */
export async function openDisplay() {
  const args = ['-displayfd', '3', '-screen', '0', '1280x1024x24', '-nolisten', 'tcp']
  const server = spawn('Xvfb', args, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] })
  const number = await new Promise((resolve) => {
    server.on('error', () => resolve(''))
    server.on('exit', () => resolve(''))
    server.stdio[3]?.on('data', (data) => resolve(`${data}`.trim()))
  })
  if (number === '') {
    console.log('Real windows that nobody sees need Xvfb, which only Linux has (package xvfb).')
    return undefined
  }
  process.env['DISPLAY'] = `:${number}`
  return server
}
