import { cdp } from 'vitest/browser'

/** As Page.printToPDF takes them. */
export interface Printer {
  paperWidth?: number
  paperHeight?: number
  scale?: number
  preferCSSPageSize?: boolean
  marginLeft?: number
  marginRight?: number
  marginTop?: number
  marginBottom?: number
}

/** What the PDF draws on each page that has texts. Only the page around the tests can be printed. */
export async function printAlone(content: Element, styles: string, printer?: Printer): Promise<string[]> {
  const { head, body } = window.top!.document
  const style = document.createElement('style')
  style.textContent = `${styles}\n@media print { body > :not(#${content.id}) { display: none !important; } }`
  head.append(style)
  body.append(content)
  const tools = cdp() as unknown as { send(method: string, printer?: Printer): Promise<{ data: string }> }
  const { data } = await tools.send('Page.printToPDF', printer)
  for (const node of [style, content]) node.remove()
  const streams = atob(data).matchAll(/FlateDecode[^>]*>>\s*stream\r?\n(.*?)\r?\nendstream/gs)
  const texts = await Promise.all(Array.from(streams, ([, packed]) => inflate(packed!)))
  return texts.filter((text) => text.includes('BT\n'))
}

function inflate(packed: string): Promise<string> {
  const bytes = Uint8Array.from(packed, (letter) => letter.charCodeAt(0))
  return new Response(new Blob([bytes]).stream().pipeThrough(new DecompressionStream('deflate'))).text()
}
