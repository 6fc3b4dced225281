/*
 * Measures the built program as a host meets it: a child process is spawned with the name of a
 * manager endpoint, asked for one editor, and then sent a large diagram and asked for it back. The
 * figures are taken in sequence and build on each other, so their order is part of the
 * measurement. Decoding a frame is timed in this process, without the child. Results are in
 * milliseconds, those of Load and Store divided by the 20 MB of the diagram's filler.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { buildOutdated } from '../../tools/build.mjs'
import { openDisplay } from '../../tools/display.mjs'
import { frame, MessageBuilder } from '../src/rpc/messageBuilder'
import { makeEndpoint } from '../test/host.testing'

const main = fileURLToPath(new URL('../dist/main.js', import.meta.url))
const MB = 1024 ** 2

async function time(run: () => unknown): Promise<number> {
  const start = performance.now()
  await run()
  return performance.now() - start
}

function decode(): Promise<number> {
  const bytes = Buffer.from(frame('M', 'x'.repeat(50 * MB)))
  const fail = () => {
    throw new Error('The frame was not read.')
  }
  // If the builder calls `fail`, the throw rejects the timing, so a refused frame can't pass for a
  // fast one.
  const builder = new MessageBuilder('M', () => {}, fail)
  return time(() => {
    // 50 MB make about 800 pieces of 65,536 bytes. `subarray` shares the memory and stops at the
    // end of the buffer, so neither copying nor the short last piece needs care.
    for (let at = 0; at < bytes.length; at += 65_536) builder.onData(bytes.subarray(at, at + 65_536))
  })
}

/** One long attribute costs the engine next to nothing: what is timed is the way to it and back. */
const diagram = `<svg xmlns="http://www.w3.org/2000/svg" diagramVersion="13"><g data-dojo-attach-point="viewport">
  <g kvr-agent="layer"><metadata nversion="2" slayer="base"/>
  <rect width="100" height="100" data-note="${'x'.repeat(20 * MB)}"/></g></g></svg>`

async function drive(folder: string) {
  const [manager, editor] = [await makeEndpoint(join(folder, 'm')), await makeEndpoint(join(folder, 'e'))]
  const env = { ...process.env, XDG_CONFIG_HOME: folder, XDG_DATA_HOME: folder, APPDATA: folder }
  const program = spawn(process.execPath, [main, '--API=4', `--IPC=${manager.name}`], {
    env,
    stdio: 'ignore',
  })
  try {
    // The properties are evaluated from top to bottom, each `await` before the next: the editor
    // must have started before Load, and Store needs the loaded diagram.
    return {
      'start to the first Ping': await time(() => manager.call('Ping')),
      'NewEditor to the reply of Startup': await time(() =>
        Promise.all([manager.call('NewEditor', editor.name), editor.call('Startup')]),
      ),
      'Load, for each MB': (await time(() => editor.call('Load', diagram))) / 20,
      'Store, for each MB': (await time(() => editor.call('Store'))) / 20,
      'a frame of 50 MB decoded': await decode(),
    }
  } finally {
    // The listener for `close` is attached before the endpoints shut. The program ends with its
    // pipes, and the folder is deleted after that.
    await Promise.all([once(program, 'close'), editor.close(), manager.close()])
  }
}

export default {
  async 'a host over its pipes'() {
    await buildOutdated()
    const display = await openDisplay()
    const folder = mkdtempSync(join(tmpdir(), 'host-bench-'))
    try {
      return await drive(folder)
    } finally {
      display?.kill()
      rmSync(folder, { recursive: true, force: true })
    }
  },
}
