import { expect, test } from 'vitest'
import { Chance } from '../../diagram/randomEdits.testing'
import { parseSvg } from '.'
import { readPlain } from './readPlain'

/** VITE_TEXT_SEEDS=100 makes a long run of it. */
const { VITE_TEXT_SEEDS = 1, VITE_TEXT_FROM = 1 } = import.meta.env
const seeds = Array.from({ length: Number(VITE_TEXT_SEEDS) }, (_, index) => Number(VITE_TEXT_FROM) + index)

const PHOTOGRAPH = '"data:image/png;base64,iVBORw0KGgo="'
const DRAWING = `<?xml version="1.0" encoding="UTF-8"?>
<!--A diagram-->
<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="100%">
  <g kvr-agent="street"><metadata nversion="2" stext="&lt;&quot;A&quot; &amp;&#10;B>"><lanes xmlns="urn:kavri:diagram" type="array"><lane nwidth="12"/><lane/></lanes></metadata><path d="M0,0 L9,-1e-3"/></g>
  <g><image xlink:href=${PHOTOGRAPH} width="2"/><image xlink:href=${PHOTOGRAPH}/></g>
  <text kvr-role="text">Calle Ñ &amp; "7" &gt; 東</text><g></g>
</svg>
`.replace('>">', '&gt;">')

const read = (text: string) => readPlain(text, new Map())

/** What the page makes of it, without the texts in which it notes an error. */
function readByPage(text: string): Element | null {
  const page = new DOMParser().parseFromString(text, 'text/xml')
  return page.querySelector('parsererror') ? null : page.documentElement
}

test('a drawing of the program becomes what the page makes of it', () => {
  const drawing = read(DRAWING)!
  expect(drawing.isEqualNode(readByPage(DRAWING))).toBe(true)
  expect(drawing.querySelector('metadata')!.getAttribute('stext')).toBe('<"A" &\nB>')
  expect(drawing.querySelector('image')!.getAttributeNS('http://www.w3.org/1999/xlink', 'href')).toMatch(
    /^data:/,
  )
})

/** What mustn't stand in a drawing, or not everywhere. */
const PIECES =
  `< > & " ' = / - ] ; : . # ! ? x 0 <g> </g> <g/> <xmlns/> <parsererror/> </svg> <svg> /> <? ?> <?xml?>
  <!-- --> <!----> <!-- -- --> --- <![CDATA[ ]]> <!DOCTYPE <!DOCTYPE&#32;svg> <!ENTITY &amp; &#0; &#10; &#xA; &#x1F; &nbsp; &lt
  xmlns= xmlns="" xmlns="urn:a" xmlns:a="urn:a" xmlns:xlink="urn:a" a:b= a:b="" xlink:href= xlink:b="" xml:space="a" xmlns:xmlns=""
  width="1" kvr-agent="a" onload="a" style="fill:url(#a)" mask="url(#a)" mask="url(a)" href="#a" href="a" src="a" stroke="red" sa="1"
  <script/> <metadata> </metadata> <metadata/> <set/> <use/> data:image/png;base64, ${PHOTOGRAPH}`
    .split(/\s+/)
    .concat([
      ' ',
      '\n',
      '\t',
      '\r',
      '\0',
      '\u0001',
      '\u00a0',
      '\u0085',
      '\u2028',
      '\ufeff',
      '\ufffe',
      '\ud800',
      '\u{1f600}',
    ])

function damage(text: string, chance: Chance): string {
  const at = chance.upTo(text.length)
  const length = chance.of([0, 0, 1, 1, chance.upTo(9), chance.upTo(text.length)])
  const from = chance.upTo(text.length)
  const piece = chance.of([chance.of(PIECES), ` ${chance.of(PIECES)} `, '', text.slice(from, from + length)])
  return text.slice(0, at) + piece + text.slice(at + length)
}

test.each(seeds)('a damaged drawing is refused, or becomes what the page makes of it: seed %i', (seed) => {
  const chance = new Chance(seed)
  let readOnes = 0
  for (let i = 0; i < 5000; i++) {
    let text = DRAWING
    for (let count = chance.upTo(3); count >= 0; count--) text = damage(text, chance)
    const drawing = read(text)
    if (!drawing) continue
    readOnes++
    if (!drawing.isEqualNode(readByPage(text))) expect.fail(`Read otherwise:\n${text}`)
    // One in a comment declares nothing, but isn't given to the page.
    if (text.includes('<!ENTITY')) continue
    const [cleaned, cleanedByPage] = [parseSvg(text), parseSvg(text.replace('<svg', '<?leave-to-page?><svg'))]
    if (cleaned !== cleanedByPage && !cleaned?.isEqualNode(cleanedByPage))
      expect.fail(`Cleaned otherwise:\n${text}`)
  }
  expect(readOnes).toBeGreaterThan(100)
})
