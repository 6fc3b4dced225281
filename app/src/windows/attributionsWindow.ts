import { documentViewer } from './documentViewer'

export const show = documentViewer(
  'Attributions',
  'Attributions',
  () => 'resources/editor/dist/kavri/misc/Attributions.pdf',
)
