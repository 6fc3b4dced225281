import { inject, vi } from 'vitest'
import { startEditor } from '../../kavri/editor/host.testing'
import { kavri } from '../../kavri/kavri'
import type { SchemeEntry } from '../../kavri/mapping/configuration'
import { serviceAddresses } from '../../kavri/utility/outside'
import { openSession } from './session.testing'

/** Only what hangs takes this long. */
export const until = <Result>(look: () => Result) => vi.waitFor(look, { timeout: 40_000, interval: 20 })

/** From now on the page's outside services are stand-ins. */
export function useStandIn() {
  const session = openSession(inject('standIn'))
  Object.assign(serviceAddresses, session.addresses)
  return session
}

/** For tests: an editor with maps and auto-draw, as the desktop program sets it up. */
export function startMapEditor(mapSchemes: SchemeEntry[] = [{ schemeId: 'ESRI Base Layer' }]) {
  kavri.baseUrl = new URL('/editor/', location.href).href
  const editor = startEditor()
  const errors: string[] = []
  editor.on('exception', (error: Error) => void errors.push(error.message))
  editor.set('gisConfiguration', { geoCodeScheme: { schemeId: 'ESRI' }, mapSchemes })
  editor.set('autoDrawConfiguration', { dataSources: [{ schemeId: 'OSM' }, { schemeId: 'VectorTile' }] })
  return {
    editor,
    errors,
    store: (options = {}) =>
      new Promise<string>((resolve, reject) =>
        editor.store(
          options,
          (text) => resolve(text!),
          (error) => !reject(error)!,
        ),
      ),
    load: (text: string) => new Promise((resolve, reject) => editor.load(text, resolve, reject)),
    /** Resolves when the next request for a picture has ended, with its error. */
    nextMapUpdate: () =>
      new Promise<string | undefined>((resolve) => {
        const begun = editor.on('mapUpdateBegin', () => {
          begun?.remove()
          editor.on('mapUpdateEnd', resolve)
        })
      }),
  }
}

export const mapImage = () => kavri.diagramManager.getLayer('map')!.querySelector('image')
