/*
 * Stores a diagram with a map, takes its source out of the configuration and loads it again. The
 * map strip must then come forward with the error and a remove button that works.
 */
import { expect, test } from 'vitest'
import { showMap, useStandIn } from '../../../dev/standIn/page.testing'

const node = (id: string) => document.getElementById(id)!
const isShown = (id: string) => node(id).checkVisibility()

test.each([
  ['another source', [{ schemeId: 'OSM' }]],
  ['no source at all', []],
])(
  'a diagram whose map source is missing shows where the map is removed: there is %s',
  async (_, sources) => {
    useStandIn()
    const { editor, store, load } = await showMap()
    const stored = await store()
    editor.executeCommand('eraseAndStartOver')
    editor.set('gisConfiguration', { mapSchemes: sources })
    // Starting from the home tab proves that loading itself brings the map strip forward.
    node('kvr-navTab-home').click()
    await load(stored)
    expect(node('kvr-tbar-error-msg').textContent).toContain('Select another map source or remove the map.')
    const remove = [...node('kvr-map-toolbar').querySelectorAll('button')].find(
      ({ textContent }) => textContent.trim() === 'Remove',
    )!
    expect([isShown('kvr-map-toolbar'), remove.checkVisibility()]).toEqual([true, true])
    node('kvr-navTab-draw').click()
    remove.click()
    // Removing the map clears the error; the map tab stays only if a source is left.
    expect([isShown('kvr-tbar-error-area'), isShown('kvr-navTab-map')]).toEqual([false, sources.length > 0])
  },
)
