/*
 * Times how long the template browser takes to show its first pictures. Each run starts an editor
 * whose requests are answered from memory, clicks the link on the start page, and waits until
 * enough images are complete and painted. The result is the median of five runs.
 */
import roundabout from '../../../../templates/LintrovaDraw/en-US/roundabout.json'
import { startEditor } from '../../../kavri/editor/host.testing'
import { median, painted, type Scenes, waitFor } from '../stopwatch'

const RUNS = 5
/** Four rows are fetched at once. */
const FIRST_THUMBNAILS = 20

/** From the click until the first thumbnails are painted; the store answers at once. */
async function openBrowser(): Promise<number> {
  const list = Array.from({ length: 1000 }, (_, index) => ({
    templateId: `${index}`,
    name: `Junction ${index}`,
  }))
  const editor = startEditor()
  editor.on('getTemplateGroups', async () => '[""]')
  editor.on('findAllTemplates', async () => JSON.stringify(list))
  // All templates share one drawing, but each gets its own id written into it, so no two texts are
  // equal.
  editor.on('getTemplate', async (id) => roundabout.templateSvg.replace('<defs>', `<defs id="of-${id}">`))
  await waitFor(() => editor.get('showEmptyDiagramInfo'))
  const start = performance.now()
  document.querySelector<HTMLElement>('#kavri-template-start a')!.click()
  // Asked anew for each frame, because images are added while the browser fills.
  const pictures = () => [...document.querySelectorAll<HTMLImageElement>('.kavriTemplateItem img')]
  await waitFor(() => pictures().filter(({ complete }) => complete).length >= FIRST_THUMBNAILS)
  await painted()
  return performance.now() - start
}

export default {
  async 'Browser of 1,000 templates'() {
    const times: number[] = []
    for (let run = 0; run < RUNS; run++) times.push(await openBrowser())
    return { 'first thumbnails': median(times) }
  },
} satisfies Scenes
