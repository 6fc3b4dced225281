import { kavri } from '../kavri'
import { nls } from '../nls'
import { Topic } from '../tenum'
import { publish } from '../topic'

/** Facts about the page's surroundings. A number is the version; absent means that it isn't there. */
export interface Features {
  ie?: number
  trident?: number
  ie11?: number
  /** Edge before it was built on Chromium. */
  oldEdge?: number
  safari?: number
  ios?: number
  android?: number
  ipadOS: boolean
  /** The editor's own desktop program. */
  desktopRuntime?: number
  /** A host that embeds Chromium and answers queries of the page. */
  cef: boolean
}

/** Names the desktop program in the user-agent text of its windows, as "VovuvoVadeva/25.0". */
export const desktopRuntimeToken = 'VovuvoVadeva'

export function detectFeatures(
  browser: Pick<Navigator, 'userAgent' | 'platform' | 'maxTouchPoints'>,
  page: object = globalThis,
): Features {
  const { userAgent } = browser
  const versionAfter = (marker: string) => {
    const at = userAgent.indexOf(marker)
    return at < 0 ? undefined : Number.parseFloat(userAgent.slice(at + marker.length)) || undefined
  }
  const trident = versionAfter('Trident/')
  return {
    ie: versionAfter('MSIE '),
    trident,
    ie11: trident === 7 ? versionAfter('rv:') : undefined,
    oldEdge: versionAfter('Edge/'),
    safari: /Chrome|Android/.test(userAgent) ? undefined : versionAfter('Version/'),
    ios: /iPhone|iPod|iPad/.test(userAgent) ? versionAfter('OS ') : undefined,
    android: versionAfter('Android '),
    ipadOS: browser.platform === 'MacIntel' && browser.maxTouchPoints > 1,
    desktopRuntime: versionAfter(`${desktopRuntimeToken}/`),
    cef: 'cefQuery' in page,
  }
}

/** Tests of the engine's plain functions run without a browser. */
export const features = detectFeatures(
  globalThis.navigator ?? { userAgent: '', platform: '', maxTouchPoints: 0 },
)

export const Compatibility = {
  features,

  checkBrowserSupport(found: Features = features): void {
    if (!found.ie && !found.ie11 && !found.oldEdge) return
    const { unsupportedBrowserSummary, unsupportedBrowserDetail } = nls.errorMessages
    publish(Topic.showWarningMessage, unsupportedBrowserSummary, unsupportedBrowserDetail)
  },

  isLeftButtonDown: (event: Pick<MouseEvent, 'buttons'>) => (event.buttons & 1) === 1,
  isTouch: ({ pointerType, type }: Partial<PointerEvent>) => pointerType === 'touch' || type === 'touchend',
}

declare module '../kavri' {
  interface Kavri {
    compatibility: typeof Compatibility
  }
}

kavri.compatibility = Compatibility
