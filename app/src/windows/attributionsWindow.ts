import { documentViewer } from './documentViewer'

export const show = documentViewer('Attributions', 'Attributions', () => 'resources/Attributions.pdf')
