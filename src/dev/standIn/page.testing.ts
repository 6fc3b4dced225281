import { expect, inject, vi } from 'vitest'
import { startEditor } from '../../kavri/editor/host.testing'
import { kavri } from '../../kavri/kavri'
import type { SchemeEntry } from '../../kavri/mapping/configuration'
import { RequestQueue } from '../../kavri/mapping/RequestQueue'
import { Topic } from '../../kavri/tenum'
import { publish } from '../../kavri/topic'
import { GeomRect } from '../../kavri/utility/GeomRect'
import { serviceAddresses } from '../../kavri/utility/outside'
import { openSession } from './session.testing'

export const until = <Result>(look: () => Result) => vi.waitFor(look, { interval: 20 })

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

export const here = { latitude: 45, longitude: -90, ptPin: { x: 0, y: 0 } }

/** Opens an editor whose map has arrived. */
export async function showMap(source?: SchemeEntry) {
  RequestQueue.rest = 50
  const started = startMapEditor(source && [source])
  started.editor.set('diagramLocation', here)
  publish(Topic.zoomToFit, new GeomRect({ x: -1000, y: -700 }, { x: 5400, y: 5100 }))
  started.editor.executeCommand('pan', 1, 0)
  started.editor.executeCommand('requestMap')
  expect(await started.nextMapUpdate()).toBeUndefined()
  return started
}

/** The scheme as a user sets it up, with the stand-in as its server. */
export function sourceOf(standIn: { base: string }, schemeId: string): SchemeEntry {
  const layerUrl = `${standIn.base}/osm/{z}/{x}/{y}.png?key={key}`
  const layerUrls = [`${standIn.base}/MapServer`]
  return {
    schemeId,
    options: { key: 'secret', apiKey: 'secret', layerUrls, ...(schemeId === 'Tiled' && { layerUrl }) },
  }
}
