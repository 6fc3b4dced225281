import { kavri } from '../kavri'
import { nls } from '../nls'
import { svgAttr, Topic } from '../tenum'
import { publish } from '../topic'
import { GeomPoint } from './GeomPoint'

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

interface PathSegment {
  getLength(): number
  getPointAtLength(length: number): GeomPoint
  getPointStop(): GeomPoint
}

/** An agent whose element is a path of lines and arcs. */
export interface PathAgent {
  readonly node: SVGElement
  getGeomSegments(): readonly PathSegment[] | null | undefined
}

/**
 * Lengths and points come from the path's own segments, for the page measures in single precision and
 * may have to lay out the drawing first. It is asked only about paths that give no segments.
 */
export const Compatibility = {
  features,

  checkBrowserSupport(found: Features = features): void {
    if (!found.ie && !found.ie11 && !found.oldEdge) return
    const { unsupportedBrowserSummary, unsupportedBrowserDetail } = nls.errorMessages
    publish(Topic.showWarningMessage, unsupportedBrowserSummary, unsupportedBrowserDetail)
  },

  getPolyArcLength(agent: PathAgent): number {
    const segments = agent.getGeomSegments()
    if (!segments?.length) return (agent.node as SVGPathElement).getTotalLength()
    return segments.reduce((length, segment) => length + segment.getLength(), 0)
  },

  /** Lengths beyond an end give that end. */
  getPolyArcPointAtLength(agent: PathAgent, length: number): GeomPoint {
    const segments = agent.getGeomSegments()
    if (!segments?.length) {
      const { x, y } = (agent.node as SVGPathElement).getPointAtLength(length)
      return new GeomPoint(x, y)
    }
    let remaining = Math.max(0, length)
    for (const segment of segments) {
      const segmentLength = segment.getLength()
      if (remaining <= segmentLength) return segment.getPointAtLength(remaining)
      remaining -= segmentLength
    }
    return segments[segments.length - 1]!.getPointStop()
  },

  getPolyArcSvgPathData: (agent: PathAgent) => agent.node.getAttribute(svgAttr.d),

  setPolyArcPath: (agent: PathAgent, pathData: string) => agent.node.setAttribute(svgAttr.d, pathData),

  svgRemoveTransform: (element: SVGElement) => element.setAttribute(svgAttr.transform, 'rotate(0)'),

  /** The transform without the unit px, which only style sheets understand. */
  getTransformAttr: (element: SVGElement) =>
    element.getAttribute(svgAttr.transform)?.replace(/px/gi, '') ?? null,

  isLeftButtonDown: (event: Pick<MouseEvent, 'buttons'>) => (event.buttons & 1) === 1,
}

declare module '../kavri' {
  interface Kavri {
    compatibility: typeof Compatibility
  }
}

kavri.compatibility = Compatibility
