import { render, type TemplateResult } from 'lit-html'
import { pageLocale } from '../../nls'
import { isPrintWindowOpen, type PrintablePage } from '../../pane/print/PaperSizes'
import { watchScale } from './trueScale'

export interface PrintDocument {
  title?: string
  styles: string
  content: TemplateResult
  /** The page on which the drawing is to scale. */
  scaledPage?: PrintablePage
  /** Called once nothing of the document is needed any more. */
  onPrinted?(): void
}

const FRAME_ID = 'kvr-print-frame'
const DELAY_MS = 500
const REMOVAL_DELAY_MS = 250

/** A picture that never comes mustn't hold the print up. */
const PICTURE_TIME_OUT_MS = 10_000

const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

/** The browser's footer would tell the address of the program's page, by which others reach it. */
const NO_FOOTER = "@page { @bottom-left { content: ''; } }"

/** Removes the frame of the last print. */
let clean = () => {}

/** Prints a document of its own, in a frame that the user never sees. */
export async function print({
  title = '',
  styles,
  content,
  scaledPage,
  onPrinted,
}: PrintDocument): Promise<void> {
  clean()
  const frame = document.createElement('iframe')
  frame.id = FRAME_ID
  frame.style.cssText = 'position: fixed; visibility: hidden; width: 0; height: 0; border: 0'
  document.body.append(frame)
  clean = () => {
    if (!frame.isConnected) return
    frame.remove()
    onPrinted?.()
  }
  const end = clean
  const page = frame.contentDocument!
  // An empty frame is laid out by the old rules, under which tables ignore the size of the font around them.
  page.write('<!doctype html>')
  page.close()
  const style = page.createElement('style')
  style.textContent = isPrintWindowOpen() ? styles + NO_FOOTER : styles
  page.head.append(style)
  page.title = title
  page.documentElement.lang = pageLocale
  render(content, page.body)
  const pictures = Promise.all(Array.from(page.querySelectorAll('image'), loaded))
  await Promise.all([wait(DELAY_MS), Promise.race([pictures, wait(PICTURE_TIME_OUT_MS)])])
  const { contentWindow } = frame
  if (scaledPage) watchScale(contentWindow!, scaledPage)
  const focused = document.activeElement
  contentWindow?.addEventListener('afterprint', () => setTimeout(end, REMOVAL_DELAY_MS))
  contentWindow?.focus()
  // Chromium names the print job and its PDF after the outer page.
  const outerTitle = document.title
  if (title) document.title = title
  contentWindow?.print()
  if (title) document.title = outerTitle
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
}

function loaded(picture: Element): Promise<unknown> {
  return new Promise((resolve) => {
    picture.addEventListener('load', resolve)
    picture.addEventListener('error', resolve)
  })
}
