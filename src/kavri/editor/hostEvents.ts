import { Clipboard } from '../Clipboard'
import { EditorInput } from '../EditorInput'
import { EditorState } from '../EditorState'
import { ComputeService } from '../service/ComputeService'
import { ExternalDragDrop } from '../service/ExternalDragDrop'
import type { Handler } from '../service/HostService'
import { InfoEvents } from '../service/InfoEvents'
import { Options } from '../service/Options'
import { Templates } from '../Templates'
import type { Subscription } from '../topic'

export interface EventOwner {
  on(eventName: string, handler: Handler): Subscription | undefined
}

const owners: readonly (readonly [owner: EventOwner, eventNames: string])[] = [
  [
    EditorState,
    `commandEnable commandBegin commandEnd diagramDirty showAttachment modalDialogBegin modalDialogEnd
    favoritesInitialize favoritesChange mapOpacityChange mapServiceChange mapServicesUpdate
    locationServicesUpdate casebookLocationChanged locationSet mapUpdateBegin mapUpdateEnd
    mapServiceUnavailable mapRemoved getLocationAndMap selectionChanged viewAdded viewDeleted viewStateChange
    layerChanged diagramFileLoaded`,
  ],
  [EditorInput, 'loadFromFile'],
  [
    ComputeService,
    `convertLegacyDiagram getServiceInformation rasterizeDiagram getTemplateGroups findTemplates
    findAllTemplates findTemplatesByLocation getTemplate decodeVINs`,
  ],
  [Clipboard, 'getClipboardContent setClipboardContent copyDrawing'],
  [Templates, 'selectTemplate manageTemplates'],
  [Options, 'openOptions'],
  [
    ExternalDragDrop,
    'dragEnterEditor dragOverEditor dropOnEditor dragEnterCanvas dragOverCanvas dropOnCanvas',
  ],
  [InfoEvents, 'showHelpVideos showHelpHollet showAboutBox showQuickStart showAttributions showErrorLog'],
]

const ownerOf = new Map(owners.flatMap(([owner, names]) => names.split(/\s+/).map((name) => [name, owner])))

/** Who tells hosts of this event. */
export function findEventOwner(eventName: string): EventOwner | undefined {
  return ownerOf.get(eventName)
}
