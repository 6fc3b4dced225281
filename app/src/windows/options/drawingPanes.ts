/*
 * Builds the panes for the editor, street, print, locale and export settings. Each pane function
 * reads the current options from its context and returns a title and a form, keeping no state of
 * its own. Controls report edits through the context, whose redraw calls the pane function again,
 * so what is worked out here, such as which fields are shown or disabled, follows from the edit.
 * Small helpers tie one settings key to one control, for reading and writing alike.
 */
import { html, nothing } from 'lit-html'
import { getLocale, i18n } from '../../utility/i18n'
import { checkBox, dropDown, field, group, radioButton } from './controls'
import { parseMeasurementText, toStoredText, type Uom } from './lengths'
import { type ExportKey, exportSettingLimits, type LengthKey, measurementSettingLimits } from './limits'
import { type ExportOptions, type FlagKey, uomOf } from './options'
import type { Pane, PaneContext } from './pane'
import { measurementSpinner, numberSpinnerField, showLength } from './spinners'

/**
 * A flag that has never been stored shows as unchecked; it is written only when the user changes
 * it.
 */
function flag(context: PaneContext, key: FlagKey, label: string) {
  const checked = context.options.userSettings[key]
  return checkBox(label, checked, (value) => context.updateUserSettings({ [key]: value }))
}

/**
 * The key doubles as the id of the control, so a label can point to it with `for`; that requires a
 * key to appear once in a pane. An empty setting shows its default, which isn't stored by being
 * shown.
 */
function length(context: PaneContext, key: LengthKey, disabled = false, label?: string) {
  const limits = measurementSettingLimits[key]
  return measurementSpinner({
    id: key,
    value: context.options.userSettings[key] || limits.defaultValue,
    uom: uomOf(context.options),
    limits,
    disabled,
    label,
    report: (text) => context.updateUserSettings({ [key]: text }),
  })
}

export function editorOptionsPane(context: PaneContext): Pane {
  // These two lie directly on the options and are changed with `update`; the flags and lengths
  // below lie in `userSettings`.
  const { maximizeOnStartup, measurementSystem } = context.options
  return {
    title: i18n('Editor Options'),
    description: i18n('These settings control features of the drawing editor window'),
    form: [
      checkBox(i18n('Maximize Lintrova Draw on startup'), maximizeOnStartup, (value) =>
        context.update({ maximizeOnStartup: value }),
      ),
      flag(context, 'dimInactiveLayer', i18n('Gray inactive layers')),
      flag(context, 'outlineOnly', i18n('Use white as initial fill color')),
      html`<div class="line">
        ${length(context, 'strokeWidth')}
        <label for="strokeWidth">${i18n('Default line width for new geometric shapes in new diagram')}</label>
      </div>`,
      textSizeGroup(context),
      measurementSystem === 'metric' ? nothing : unitGroup(context),
    ],
  }
}

/**
 * No stored size means automatic. The first button stores null, which also disables the length
 * field; the second stores a real length, which enables it.
 */
function textSizeGroup(context: PaneContext) {
  const isAutomatic = !context.options.userSettings.textSize
  const [limits, uom] = [measurementSettingLimits.textSize, uomOf(context.options)]
  // The default is turned into the text of the field and parsed back, so that choosing "Always"
  // stores the length as it is shown in the user's unit, not the unrounded default. The `!` relies
  // on both texts being readable.
  const shown = parseMeasurementText(showLength(parseMeasurementText(limits.defaultValue), uom, limits), uom)!
  const choice = (label: string, chosen: boolean, textSize: string | null) =>
    radioButton('textSizeKind', label, chosen, () => context.updateUserSettings({ textSize }))
  const title = i18n('Default text size in new diagrams')
  return group(
    title,
    choice(i18n('Determine automatically based on the size of the diagram'), isAutomatic, null),
    html`<div class="line">
      ${choice(i18n('Always'), !isAutomatic, toStoredText(shown))} ${length(context, 'textSize', isAutomatic, title)}
    </div>`,
  )
}

/**
 * Offered only outside the metric system. A choice changes `uom` alone: stored lengths keep their
 * text and are merely shown in the new unit.
 */
function unitGroup(context: PaneContext) {
  const unit = (uom: Uom, label: string) =>
    radioButton('uom', label, context.options.userSettings.uom === uom, () =>
      context.updateUserSettings({ uom }),
    )
  return group(
    i18n('Unit of Measure'),
    unit('feetAndInches', i18n('U.S. Feet - Inches')),
    unit('feetAndQuarterInches', i18n('U.S. Feet to Quarter-Inch')),
    unit('feetAndEighthInches', i18n('U.S. Feet to Eighth-Inch')),
    unit('feetAndTenths', i18n('U.S. Feet - Tenths')),
  )
}

export function streetOptionsPane(context: PaneContext): Pane {
  const line = (key: LengthKey, label: string) => field(label, key, length(context, key))
  const sides = [
    ['normal', i18n('Right Side')],
    ['notNormal', i18n('Left Side')],
  ] as const
  // Whatever isn't `notNormal`, a missing value included, shows as the right side, so the list has
  // a selected item.
  const side = context.options.userSettings.dirOfTravel === 'notNormal' ? 'notNormal' : 'normal'
  return {
    title: i18n('Street Options'),
    description: i18n('These settings control the default width and behavior of street shapes.'),
    form: [
      group(
        i18n('Default Street Settings'),
        line('laneWidth', i18n('Travel Lane Width')),
        line('shoulderWidth', i18n('Shoulder Width')),
        line('curbReturnSetback_paved', i18n('Paved Curb Return Setbacks')),
        line('curbReturnSetback_gravel', i18n('Gravel Curb Return Setbacks')),
        line('curbReturnSetback_dirt', i18n('Dirt Curb Return Setbacks')),
        line('stripeDashLength', i18n('Dash Length')),
        line('stripeGapLength', i18n('Dash Gap Length')),
        line('stripeWidth', i18n('Stripe Width')),
        flag(context, 'showCurbReturnApex', i18n('Show curbline apex marker')),
      ),
      line('interiorStripeSetback', i18n('Inner Stripe Setback')),
      field(
        i18n('Vehicle Alignment'),
        'dirOfTravel',
        dropDown('dirOfTravel', sides, side, (dirOfTravel) => context.updateUserSettings({ dirOfTravel })),
      ),
    ],
  }
}

export function printOptionsPane(context: PaneContext): Pane {
  return {
    title: i18n('Print Options'),
    description: i18n(
      'These settings determine the print behavior of field measurement items and only apply when field measurement markers have been placed on a diagram.',
    ),
    form: flag(
      context,
      'includeFieldMeasurementsPrint',
      i18n('Include field measurement markers in printed diagrams'),
    ),
  }
}

export function localeOptionsPane(context: PaneContext): Pane {
  const { measurementSystem, usUOM } = context.options
  const locale = getLocale()
  // English is the only item to pick. Any other current locale appears as the closed list's text,
  // by name if it is in this table and otherwise by its code, such as `de-DE`.
  const otherwise = { 'it-IT': i18n('Italian (Italy)'), 'ar-EG': i18n('Arabic (Egypt)') }[locale] ?? locale
  const useEnglish = () => {
    context.shell.useEnglish()
    // The empty change alters no setting. It makes the window draw again, which looks up its texts
    // anew.
    context.update({})
  }
  const systems = [
    ['standard', i18n('US Standard')],
    ['metric', i18n('Metric')],
  ] as const
  // System and unit have to change together: metric brings meters, and the way back brings
  // `usUOM`. Otherwise lengths would go on being shown in a unit of the system just left.
  const useSystem = (system: string) => {
    context.update({ measurementSystem: system })
    context.updateUserSettings({ uom: system === 'metric' ? 'meters' : usUOM })
  }
  return {
    title: i18n('Locale Options'),
    form: [
      field(
        i18n('Select your preferred locale (language/country)'),
        'locale',
        dropDown('locale', [['en-US', i18n('English (United States)')]], locale, useEnglish, { otherwise }),
      ),
      field(
        i18n('Measurement System'),
        'measurementSystem',
        dropDown('measurementSystem', systems, measurementSystem, useSystem, {
          otherwise: measurementSystem,
        }),
      ),
    ],
  }
}

export function exportOptionsPane(context: PaneContext): Pane {
  const stored = context.options.userSettings.exportOptions ?? {}
  // `updateUserSettings` would replace `exportOptions` whole, so the part is merged here first;
  // without that, a new width would lose the stored height. The options are read at the time of
  // the edit, not when the pane was drawn.
  const change = (part: ExportOptions) =>
    context.updateUserSettings({ exportOptions: { ...context.options.userSettings.exportOptions, ...part } })
  // `??` lets a stored 0 stand; only a missing value shows the default.
  const number = (id: ExportKey, label: string) => {
    const limits = exportSettingLimits[id]
    const report = (value: number) => change({ [id]: value })
    return field(
      label,
      id,
      numberSpinnerField({ id, limits, value: stored[id] ?? limits.defaultValue, report }),
    )
  }
  const resolutions = [
    [75, i18n('Low')],
    [150, i18n('Medium')],
    [300, i18n('High')],
  ] as const
  const formats = [
    ['image/jpeg', i18n('JPEG Image (*.jpg)')],
    ['image/png', i18n('PNG Image (*.png)')],
  ] as const
  // With nothing stored the list reads "Medium" but stores nothing. A stored number outside the
  // list, such as 200, leaves it blank.
  const otherwise = stored.resolutionPixels === undefined ? i18n('Medium') : ''
  const setResolution = (resolutionPixels: number) => change({ resolutionPixels })
  // JPEG quality has a field only while the stored format is JPEG. Picking a format redraws the
  // pane, so the field comes and goes at once, while its stored value stays.
  return {
    title: i18n('Export Options'),
    description: i18n(
      'These settings control the image size and resolution of drawings exported from Lintrova Draw.',
    ),
    form: [
      number('width', i18n('Width (pixels)')),
      number('height', i18n('Height (pixels)')),
      number('margin', i18n('Margin (pixels)')),
      field(
        i18n('Resolution'),
        'resolutionPixels',
        dropDown('resolutionPixels', resolutions, stored.resolutionPixels, setResolution, { otherwise }),
      ),
      stored.format === 'image/jpeg' ? number('imageQuality', i18n('JPEG Quality')) : nothing,
      flag(context, 'includeFieldMeasurementsExport', i18n('Include field measurement markers')),
      field(
        i18n('Format'),
        'format',
        dropDown('format', formats, stored.format, (format) => change({ format })),
      ),
    ],
  }
}
