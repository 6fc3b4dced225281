/*
 * Renders the auto-draw sources as radio buttons and turns a choice into the command
 * `setDataSource`. The list is read afresh from `autodraw` on each `refresh`, which runs on a new
 * map location or a changed list of sources. The constructor subscribes but doesn't render, so the
 * card needs a `refresh` to get its content.
 */
import { html, render } from 'lit-html'
import { EditorState } from '../EditorState'
import { kavri } from '../kavri'
import { format, nls } from '../nls'
import { Topic } from '../tenum'
import { Subscriptions } from '../topic'
import { Widget } from '../ui'
import { radioButtons } from '../ui/markup'
import { autodraw } from './autodraw'

/** The choice among the sources of auto-draw, in the card over the drawing. */
export class AutoDrawConfigUI extends Widget {
  /** @param onChosen the chosen source is the current one by then */
  constructor(private readonly onChosen: () => void) {
    super({ className: 'kavri-autodraw-config-ui' })
    const on = this.own(new Subscriptions())
    for (const channel of [Topic.mapLocationChanged, Topic.dataSourcesUpdate])
      on.subscribe(channel, () => this.refresh())
  }

  refresh(): void {
    const { core } = nls
    const location = kavri.diagramManager.getMapLayer().getLocation()?.description
    // Without a location, or with an empty description, the general title is used.
    const title = location ? format(core.location, { location }) : core.configureAutoDraw
    const sources = autodraw.getDataSourceSelections()
    const radios = radioButtons({
      name: 'autoDrawSource',
      idPrefix: 'autoDrawSource',
      choices: sources,
      checked: sources.find(({ data }) => data.selected)?.value,
      // The command is carried out before `executeCommand` returns, which is why `onChosen` can
      // follow directly.
      onChange: (index) => {
        EditorState.executeCommand('setDataSource', index)
        this.onChosen()
      },
    })
    render(
      html`<div class="kavri-autodraw-title" title=${title}>${title}</div>
        <div id="kavri-autodraw-config-source-title">${core.autoDrawSources}</div>
        <div class="flyout-txt-block">${core.autoDrawConfigSrcTxt}</div>
        <div id="kavri-autodraw-source-radios" role="radiogroup" aria-label=${core.autoDrawSources}>${radios}</div>`,
      this.domNode,
    )
  }
}
