/*
 * Builds the forms of two panes: one chooses a geocoder and map sources, the other the data
 * sources for Auto Draw. The panes keep no state of their own: they read the working copies in
 * context.options, and an edit builds a new scheme or list and hands it to context.update.
 * Handlers close over the lists of their own render, so an edit builds on what that render saw. A
 * source is on while its scheme is in the list, so unchecking it also drops its key and addresses.
 */
import { html, nothing } from 'lit-html'
import { i18n } from '../../utility/i18n'
import { checkBox, dropDown, radioButton, textField } from './controls'
import { defaults, type MapsConfig, type Scheme } from './options'
import type { Pane, PaneContext } from './pane'

const MAP_HELP = 'https://www.lintrova.example/desktop_map_config.php'

type SchemeOptions = NonNullable<Scheme['options']>

/** An option that is changed to nothing is removed. */
function withOptions(scheme: Scheme, change: SchemeOptions): Scheme {
  // The change wins over the old options. Only undefined removes an option: { key: '' } keeps an
  // empty key, while { layerUrl: undefined } takes layerUrl away.
  const options = Object.entries({ ...scheme.options, ...change }).filter(([, value]) => value !== undefined)
  return { ...scheme, options: Object.fromEntries(options) }
}

/** One source of a list, whether it is in the list or not. */
function sourceIn(list: readonly Scheme[], schemeId: string, report: (list: Scheme[]) => void) {
  // Finds the first scheme with this id, while unchecking the box below removes every scheme that
  // has it.
  const entry = list.find((each) => each.schemeId === schemeId)
  return {
    options: entry?.options ?? {},
    /** Its fields can't be used. */
    disabled: !entry,
    /** @param fresh what it starts with when it is checked */
    box: (label: string, fresh: Omit<Scheme, 'schemeId'> = { options: { key: '' } }) =>
      checkBox(label, entry, (checked) =>
        report(
          checked ? [...list, { schemeId, ...fresh }] : list.filter((each) => each.schemeId !== schemeId),
        ),
      ),
    // Returns the new list without reporting it; the caller has to pass it on. Schemes are
    // compared by identity, so a second one with the same id stays as it was.
    change: (change: SchemeOptions) =>
      list.map((each) => (each === entry ? withOptions(each, change) : each)),
  }
}

const keyField = (key: string | undefined, disabled: boolean, onInput: (key: string) => void) =>
  textField(key, onInput, { placeholder: i18n('Key'), isSecret: true, disabled })

const row = (choice: unknown, ...fields: unknown[]) =>
  html`<div class="service">${choice}<div class="settings">${fields}</div></div>`

export function mapOptionsPane(context: PaneContext): Pane {
  // Null where there are no maps, so this pane may be built only when a configuration exists.
  const maps = context.options.gisConfiguration!
  // The update replaces the whole configuration, so the other half is spread in; without it, a new
  // geocoder would lose the map sources.
  const update = (change: Partial<MapsConfig>) => context.update({ gisConfiguration: { ...maps, ...change } })
  // Only the chosen geocoder has its key shown and editable. Choosing another stores a bare id, so
  // the former key is gone even after switching back.
  const geocoder = (schemeId: string, label: string) => {
    const chosen = maps.geoCodeScheme.schemeId === schemeId
    return row(
      radioButton('geocoder', label, chosen, () => update({ geoCodeScheme: { schemeId } })),
      keyField(chosen ? maps.geoCodeScheme.options?.key : '', !chosen, (key) =>
        update({ geoCodeScheme: withOptions(maps.geoCodeScheme, { key }) }),
      ),
    )
  }
  const showHelp = () => context.shell.openExternal(MAP_HELP)
  return {
    title: i18n('Map Options'),
    form: html`<div class="line apart">
        ${i18n('Select and configure one geolocation service:')}
        <button type="button" class="link" @click=${showHelp}>${i18n('Map Configuration Help')}</button>
      </div>
      <fieldset id="geocoders">
        ${geocoder('Google', i18n('Google'))} ${geocoder('Bing', i18n('Bing'))}
        ${geocoder('ESRI', i18n('ESRI'))} ${geocoder('Azure', i18n('Azure'))}
      </fieldset>
      <div>${i18n('And at least one map source')}:</div>
      <fieldset id="mapSources">${mapSources(maps.mapSchemes, (mapSchemes) => update({ mapSchemes }))}</fieldset>`,
  }
}

function mapSources(list: Scheme[], report: (list: Scheme[]) => void) {
  const source = (schemeId: string) => sourceIn(list, schemeId, report)
  // For sources that need a key; further fields follow the key in the same row.
  const keyed = (schemeId: string, label: string, ...more: unknown[]) => {
    const { box, options, disabled, change } = source(schemeId)
    return row(
      box(label),
      keyField(options.key, disabled, (key) => report(change({ key }))),
      ...more,
    )
  }
  const [nearMap, custom, osm] = [source('NearMap'), source('ESRI Custom'), source('OSM')]
  const regions = ['au', 'us'].map((region) => [region, region] as const)
  const setRegion = (region: string) => report(nearMap.change({ region }))
  // Leading digits count, so "18.5" gives 18. Text without a number is stored as '' and not as
  // undefined, because the field shows 19 for a missing level and would refill itself while the
  // user is clearing it.
  const setZoom = (text: string) => {
    const level = Number.parseInt(text, 10)
    report(custom.change({ maxZoomLevel: Number.isNaN(level) ? '' : level }))
  }
  const url = (index: number, placeholder?: string) => {
    // A copy, so that typing doesn't change the working copy in place. Filling only the second
    // address leaves a hole at index 0; Array.from turns it into '', giving ['', 'x'], where map
    // would skip it. writeOptions drops the empty ones as long as one address is filled.
    const layerUrls = [...(custom.options.layerUrls ?? [])]
    const setUrl = (text: string) => {
      layerUrls[index] = text
      report(custom.change({ layerUrls: Array.from(layerUrls, (each) => each ?? '') }))
    }
    return textField(layerUrls[index], setUrl, {
      placeholder,
      name: `URL ${index + 1}`,
      disabled: custom.disabled,
    })
  }
  // Clearing the Open Street Maps address passes undefined, so layerUrl is removed instead of
  // being kept as an empty text.
  return [
    keyed('Google', i18n('Google')),
    keyed('Bing', i18n('Bing')),
    keyed('Azure', i18n('Azure')),
    keyed(
      'NearMap',
      i18n('NearMap'),
      html`<label for="region">${i18n('Region')}:</label>`,
      dropDown('region', regions, nearMap.options.region ?? 'us', setRegion, { disabled: nearMap.disabled }),
    ),
    row(source('ESRI Base Layer').box(i18n('ESRI Base Layers'))),
    row(
      custom.box(i18n('ESRI Custom')),
      html`<label for="maxZoom">${i18n('Max Zoom')}:</label>`,
      textField(custom.options.maxZoomLevel ?? 19, setZoom, { id: 'maxZoom', disabled: custom.disabled }),
    ),
    row(html`<span class="inner">URLs</span>`, url(0, i18n('Enter one or more ESRI server URLs'))),
    row(html`<span></span>`, url(1)),
    row(
      osm.box(i18n('Open Street Maps')),
      textField(osm.options.layerUrl, (text) => report(osm.change({ layerUrl: text || undefined })), {
        placeholder: i18n('Leave blank for public open street maps service'),
        disabled: osm.disabled,
      }),
    ),
  ]
}

export function autoDrawOptionsPane(context: PaneContext): Pane {
  const { autoDraw } = context.options
  // autoDraw may be null; spreading null adds nothing, so the first checked source creates the
  // object.
  const update = (dataSources: Scheme[], needsRestart = false) =>
    context.update({ autoDraw: { ...autoDraw, dataSources } }, needsRestart)
  // Puts OSM ahead of the other sources. The sort is stable and makes a copy, so the others keep
  // their order. It runs only when a box is checked or unchecked, as other edits don't move a
  // scheme.
  const rank = ({ schemeId }: Scheme) => (schemeId === 'OSM' ? 0 : 1)
  const source = (schemeId: string) =>
    sourceIn(autoDraw?.dataSources ?? [], schemeId, (list) =>
      update(list.toSorted((a, b) => rank(a) - rank(b))),
    )
  const section = (
    schemeId: string,
    displayName: string,
    key: 'overpassEndpoint' | 'mapURL',
    placeholder: string,
  ) => {
    const { box, options, disabled, change } = source(schemeId)
    // Both sources start with the flags of the first default data source, copied so that they
    // don't share an object with the defaults. That default must exist with options, as it is read
    // whenever the pane is built, even if no box is checked.
    const include = { ...defaults.autoDraw!.dataSources![0].options!.include }
    // Text goes into this source's own key, while clearing the field removes both address keys,
    // whichever the source uses.
    const setUrl = (text: string) =>
      update(change(text ? { [key]: text } : { overpassEndpoint: undefined, mapURL: undefined }))
    return [
      box(displayName, { displayName, options: { include } }),
      textField(options[key], setUrl, { placeholder, disabled }),
    ]
  }
  const osm = source('OSM')
  // Without OSM in the list there are no flags, and the form leaves out the whole choice of shape
  // types.
  const { include = {} } = osm.options
  // The labels are the stored names with a capital first letter, so they aren't translated. A
  // click flips the value seen in this render, and these flags are the only edit here that asks
  // for a restart.
  const flags = Object.entries(include).map(([name, isOn]) =>
    checkBox(`\u00a0${name.charAt(0).toUpperCase()}${name.slice(1)}`, isOn, () =>
      update(osm.change({ include: { ...include, [name]: !isOn } }), true),
    ),
  )
  return {
    title: i18n('Auto Draw Options'),
    description: i18n(
      'These are the default data sources for Auto Draw. In most cases, you will not need to change the "Custom URL" settings. If your administrator has given you a custom URL, enter it into the "Custom URL" field. If not, please leave it blank and Auto Draw will use the public server.',
    ),
    form: html`<fieldset>
        ${section('OSM', i18n('Open Street Maps'), 'overpassEndpoint', i18n('Open Street Maps - Custom URL'))}
        ${
          flags.length > 0
            ? html`<div>${i18n("Select the shape types you'd like to include.")}</div>
              <div class="list">${flags}</div>`
            : nothing
        }
      </fieldset>
      <fieldset>
        ${section(
          'VectorTile',
          i18n('ESRI Vector Tile World BaseMap'),
          'mapURL',
          i18n('ESRI Vector Tile World BaseMap - Custom URL'),
        )}
      </fieldset>`,
  }
}
