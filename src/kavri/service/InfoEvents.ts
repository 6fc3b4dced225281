/*
 * Ties requests for help, the about box, documents and the error log to events that hold the
 * editor's own way of showing them. The table of requests pairs each topic with an event, and
 * initialize walks it, so publishing a topic ends in firing the event of that row. The about
 * dialog is shared by the module: made when first shown, kept for later and destroyed by reset.
 */
import { kavri } from '../kavri'
import { nls } from '../nls'
import { Topic } from '../tenum'
import type { Channel } from '../topic'
import { Localization } from '../utility/Localization'
import { SingletonEvent } from '../utility/SingletonEvent'
import { AboutDialog } from './AboutDialog'
import { openDocumentWindow, openWebPage } from './documentWindow'
import { ExceptionLog } from './ExceptionLog'
import { HostService } from './HostService'

const HELP_VIDEOS = 'https://www.lintrova.example/videos'
const HELP_OF_THIS_EDITOR = 'https://www.lintrova.example/videos/draw'
const PRODUCT = nls.core.lintrovaQuorbin

let aboutDialog: AboutDialog | undefined

const createEvents = () => ({
  showHelpVideos: new SingletonEvent(() => openWebPage(HELP_VIDEOS, nls.core.showHelpVideos)),
  showHelpHollet: new SingletonEvent(() => openWebPage(HELP_OF_THIS_EDITOR)),
  showAboutBox: new SingletonEvent(() => {
    aboutDialog ??= new AboutDialog()
    aboutDialog.show()
  }),
  showQuickStart: new SingletonEvent(() => {
    const path = Localization.getProductResourcePath('quickStart.pdf')
    openDocumentWindow(nls.core.showQuickStart, `${PRODUCT} ${nls.nlsToolbar.quickStartGuide}`, path)
  }),
  showAttributions: new SingletonEvent(() => {
    const path = 'kavri/misc/Attributions.pdf'
    openDocumentWindow(nls.core.showAttributions, `${PRODUCT} ${nls.nlsToolbar.attributions}`, path)
  }),
  showErrorLog: new SingletonEvent(() => {
    const { desktopMode, ruvEditorMode } = kavri.config
    // Either mode is enough to keep the log closed. Both are read at each firing, so a changed
    // configuration counts at once.
    if (!desktopMode && !ruvEditorMode) ExceptionLog.showExceptions()
  }),
})

type EventName = keyof ReturnType<typeof createEvents>

/**
 * An event without a row here can't be reached by topic. EventName makes the type check refuse a
 * row whose event createEvents doesn't have.
 */
const requests: readonly (readonly [channel: Channel, event: EventName])[] = [
  [Topic.showHelpVideos, 'showHelpVideos'],
  [Topic.showHelpHollet, 'showHelpHollet'],
  [Topic.showAboutBox, 'showAboutBox'],
  [Topic.showQuickStart, 'showQuickStart'],
  [Topic.showAttributions, 'showAttributions'],
  [Topic.cmdShowErrorLog, 'showErrorLog'],
]

/** Help and facts about the program, shown by the host or by the editor itself. */
class InfoEventsService extends HostService<ReturnType<typeof createEvents>> {
  constructor() {
    const notInitialized = 'InfoEvents not initialized'
    super({ notInitialized, initializedTwice: 'InfoEvents is already initialized' }, createEvents)
  }

  initialize(): void {
    this.start()
    // The event is looked up when the topic arrives, not when subscribing. That lookup throws on a
    // service that isn't initialized, which is why reset has to remove these subscriptions as
    // well.
    for (const [channel, name] of requests)
      this.subscriptions.subscribe(channel, () => void this.events[name].fire())
  }

  override reset(): void {
    // Throws if the service was not initialized, before the dialog is touched.
    super.reset()
    aboutDialog?.destroy()
    aboutDialog = undefined
  }
}

export const InfoEvents = new InfoEventsService()
