/*
 * Builds an attachment icon by writing a whole symbol document as text and parsing it. A table
 * gives each kind its agent, width, label rectangle and drawing, and one template sets these
 * around a transparent core rectangle and a single keyed part. The parsed shape is detached before
 * it is answered, so the caller has to insert it.
 */
import { type AttachmentType, agentName, attachmentType } from '../../../tenum'
import { symbolTextToSvgShape } from '../../../utility/UtilitySvg'

const STYLED = '<metadata nversion="1" sstrokePattern="solid"/>'
const GREY = 'fill="#808080"'

const piece = (tag: string, attributes: string) => `<${tag} ${attributes}>${STYLED}</${tag}>`
const rect = (x: number, y: number, width: number, height: number, look: string) =>
  piece('rect', `x="${x}px" y="${y}px" width="${width}px" height="${height}px" ${look}`)
/**
 * Corners are parted by single spaces, each of which becomes a line command: '0,0 5,0 5,5' gives
 * 'M0,0L5,0L5,5'. The first corner is repeated at the end by the callers.
 */
const outline = (corners: string, look = '') =>
  piece('path', `kvr-agent="closedPolyArc" d="M${corners.replaceAll(' ', 'L')}" ${look}`)

/** Four strokes from the lens up to one corner: what the camera sees. */
const sight = (side: number) =>
  [0, 1, 2, 3].map((stroke) => {
    // Six units of stroke are followed by six of gap. On side 1, stroke 1 runs from 12 to 18
    // along, so from (21, 20.6) to (25.5, 25.4).
    const [from, to] = [12 * stroke, 12 * stroke + 6].map((along) => [
      side * (12 + 0.75 * along),
      11 + 0.8 * along,
    ])
    // Only y is rounded: multiples of 0.8 can leave long fractions, while those of 0.75 are exact.
    return piece(
      'line',
      `x1="${from[0]}px" y1="${from[1].toFixed(1)}px" x2="${to[0]}px" y2="${to[1].toFixed(1)}px"`,
    )
  })

const CAMERA = [
  rect(-14, -8, 28, 8, GREY),
  rect(-10, 0, 20, 7, GREY),
  rect(-36, -45, 72, 38, 'rx="6px" ry="6px"'),
  piece('ellipse', `cx="28px" cy="-7px" rx="5px" ry="5px" ${GREY}`),
  ...sight(-1),
  ...sight(1),
]
const PLAY = 'fill="#000000" stroke-width="1.5"'
/**
 * The label lies within the camera's body, which spans -45 to -7 in y. The layer's matrix flips y,
 * so negative values are in the lower half.
 */
const CAMERA_ICON = { width: 90.65, label: '-30,-11.97,30,-39.97' }

const ICONS = {
  [attachmentType.document]: {
    agent: agentName.documentAttachment,
    source: 'Arrow',
    width: 97.1,
    label: '-43.98,17.98,16.02,-17.98',
    drawing: [outline('-47,22 2,22 2,45 47,0 2,-45 2,-22 -47,-22 -47,0 -47,22')],
  },
  [attachmentType.image]: {
    ...CAMERA_ICON,
    agent: agentName.imageAttachment,
    source: 'Camera',
    drawing: CAMERA,
  },
  [attachmentType.video]: {
    ...CAMERA_ICON,
    agent: agentName.videoAttachment,
    source: 'Video',
    drawing: [...CAMERA, rect(-13, 22, 4, 20, PLAY), outline('-4,42 14,32 -4,22 -4,42', PLAY)],
  },
}
const HEIGHT = 93.13

function iconDocument({ agent, source, width, label, drawing }: (typeof ICONS)[AttachmentType]): string {
  // Centres the box on the origin, so the flip of y leaves it in place. A width of 97.1 gives x =
  // -48.55, just outside the arrow's edge at -47.
  const [x, y] = [-width / 2, -HEIGHT / 2]
  return `<?xml version="1.0" encoding="UTF-8"?>
<svg xmlns="http://www.w3.org/2000/svg" diagramVersion="6" viewBox="${x} ${y} ${width} ${HEIGHT}">
<g transform="matrix(1 0 0 -1 0 0)"><g kvr-agent="layer"><metadata nversion="2" slayer="symbol"/>
  <g kvr-agent="${agent}" stroke-width="3" fill="#FFFF99">
    <metadata nversion="2" sstrokePattern="solid" ssource="${source}" sresizeHandleType="all"
      sstretchLimits="fixed" bshowResizeHandles="true" bcanSelectComponents="false" ntxtPosition="4"
      stxtRectangle="${label}" stxtRotRule="noInvert" stxtAutoSize="full"/>
    <g kvr-role="core" kvr-agent="articulatingCore" stroke-width="0" stroke-opacity="0" fill="transparent"
      pointer-events="none"><metadata nversion="1"/>
      <rect kvr-role="core" x="${x}px" y="${y}px" width="${width}px" height="${HEIGHT}px" rx="0.1px" ry="0.1px"/>
    </g>
    <g kvr-role="content" kvr-agent="articulatingContent"><metadata nversion="1"/>
      <g kvr-agent="articulatingNode" kvr-key="1"><metadata nversion="2" bexcludeFromControlRect="false"/>
        <g kvr-agent="cluster" kvr-role="core">
          <metadata nversion="1" sstrokePattern="solid" ntxtPosition="4" sresizeHandleType="all"
            bshowResizeHandles="false"/>
          <g kvr-role="core">${drawing.join('')}</g>
        </g>
      </g>
    </g>
  </g>
</g></g></svg>`.replace(/>\s+</g, '><')
}

/** The icon of that kind, not in the document yet. */
export function createAttachmentShape(type: AttachmentType): SVGElement {
  // Own keys only, so that an inherited name such as 'toString' is rejected too.
  if (!Object.hasOwn(ICONS, type)) throw new Error(`Invalid attachment type: ${type}`)
  const shape = symbolTextToSvgShape(iconDocument(ICONS[type]))!
  shape.remove()
  return shape
}
