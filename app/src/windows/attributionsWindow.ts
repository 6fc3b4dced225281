import { documentViewer, firstThere } from './documentViewer'

export const show = documentViewer('Attributions', 'Attributions', () =>
  firstThere(
    'resources/editor/dist/kavri/misc/Attributions.pdf',
    'resources/documents/dist/Attributions.html',
  ),
)
