import { agentOf } from '../../diagram/agents'
import { kavri } from '../../kavri'
import { reporting } from '../../service/failures'
import { type PlaceInPicture, placeInPicture } from './pictureLayout'

/** Where the icon of an attachment lies in an exported picture. */
export interface AttachmentPosition extends PlaceInPicture {
  id?: string
  label?: string
}

/** For the picture that these options would export. Wrong options are reported, and give no answer. */
export function getAttachmentPositionsInExpImage(options: object): AttachmentPosition[] | undefined {
  const { diagramManager } = kavri
  const parsed = diagramManager.parseOutputOptions({ ...options, image: true })
  if (parsed instanceof Error) {
    reporting(undefined)(parsed)
    return undefined
  }
  const area = diagramManager._getDiagramOutputBBox(parsed)
  const size = { ...parsed, width: parsed.width ?? 0, height: parsed.height ?? 0 }
  return diagramManager.findAttachmentShapes().flatMap((shape) => {
    const agent = agentOf(shape)
    const box = agent.getBoundingBox()
    if (!box?.DoesIntersect(area)) return []
    return [
      { id: agent.getAttachmentId?.(), label: agent.getTextContent?.(), ...placeInPicture(box, area, size) },
    ]
  })
}
