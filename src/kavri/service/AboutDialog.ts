/*
 * Shows a dialog with the product's name, version and support address. The content is built on
 * every show and not in the constructor, because the service's version is known only once the
 * service has answered. describeVersion chooses the wording and fill puts the numbers in.
 */
import { html } from 'lit-html'
import { kavri } from '../kavri'
import { nls } from '../nls'
import { id } from '../tenum'
import { Dialog } from '../ui'
import { ComputeService } from './ComputeService'

const SUPPORT = 'support@lintrova.example'

/** Which program this is, and who helps with it. */
export class AboutDialog extends Dialog {
  constructor() {
    // The title is a non-breaking space, so the accessible name is set separately below.
    super({ id: id.aboutDialog, title: '\u00a0' })
    this.domNode.ariaLabel = nls.nlsToolbar.about
  }

  show(): void {
    this.content = html`<div id="kvr-about-container">
      <div class="kvr-about-logo-container">
        <div id="logo-diagram-editor-web" class="about-logo"></div>
        <div id="logo-text">${nls.core.lintrovaQuorbin}</div>
      </div>
      <div class="topMargin">${describeVersion()}</div>
      <div class="topMargin" id="kvr-diagram-editor-web-support-link">
        <a href="mailto:${SUPPORT}">${SUPPORT}</a>
      </div>
    </div>`
    void this.present()
  }
}

function describeVersion(): string {
  const { desktopMode, ruvEditorMode, clientVersion = '' } = kavri.config
  const { desktopVersionTemplate, clientVersionTemplate, serviceVersionTemplate } = nls.core
  const serviceVersion = ComputeService.getServiceVersion() ?? ''
  // In these modes one number is shown, the service's; otherwise client and service are named side
  // by side. An unknown version becomes an empty text.
  if (desktopMode || ruvEditorMode) return fill(desktopVersionTemplate, serviceVersion)
  return `${fill(clientVersionTemplate, clientVersion)} - ${fill(serviceVersionTemplate, serviceVersion)}`
}

/** These texts name their only value as in "Version ${version}". */
function fill(template: string, value: string): string {
  // The value is given through a function because a plain replacement string would treat sequences
  // such as $& specially. The pattern has no g flag, so one placeholder is filled.
  return template.replace(/\$\{\w+\}/, () => value)
}
