import { html, nothing } from 'lit-html'
import { until } from 'lit-html/directives/until.js'
import { i18n } from '../../utility/i18n'
import { validateTemplateLocation } from './checks'
import { textField } from './controls'
import type { Pane, PaneContext } from './pane'

export function templateOptionsPane(context: PaneContext): Pane {
  const { options, shell } = context
  const shown = options.templates.location ?? ''
  const setLocation = (text: string | undefined) => {
    if (text === undefined) return
    const custom = text.trim() !== ''
    const location = custom ? text : ''
    if (location === shown) context.update({})
    else context.update({ templates: { location, custom, enableManagement: custom } }, true)
  }
  const hint = validateTemplateLocation(options, shell.isFolder).then((problems) =>
    problems.length === 0
      ? nothing
      : html`<span class="bubble below" role="alert"
          >${i18n('Must be a valid directory. Please enter a valid path or select a folder using the arrow button.')}</span
        >`,
  )
  const placeholder = i18n('Enter path or select with arrow...')
  return {
    title: i18n('Template Options'),
    description: i18n(
      'Select the folder that contains your templates. These folders should be on your computer or a network shared folder. Keeping templates on an external storage device like a flash drive, SD card, or external hard drive is not recommended. If you wish to use the default templates, simply leave the following field blank.',
    ),
    form: html`<div class="line path">
      ${textField(shown, setLocation, { id: 'templatePath', placeholder })}
      <button
        type="button"
        class="arrow"
        aria-label=${i18n('Choose Folder')}
        @click=${async () => setLocation(await shell.chooseFolder(shown))}
      ></button>
      ${until(hint)}
    </div>`,
  }
}
