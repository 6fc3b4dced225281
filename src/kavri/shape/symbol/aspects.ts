import {
  carryLabel,
  carryPaint,
  carryScale,
  lengthKeepingScale,
  type PartTurn,
  type ViewScale,
} from '../../symbols/aspects'
import { dataText, readRows } from '../../symbols/rows'
import { agentName, kvrAttr, kvrMeta, role, svgAttr } from '../../tenum'
import { deserializeMetadata, serializeMetadata } from '../../utility/UtilitySerialize'
import { symbolTextToSvgShape } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import { changeCommand } from '../changeShape'
import { kavri } from '../engine'
import type { WithCore } from '../mixins/_MixinCore'
import type { WithLineStyle } from '../mixins/_MixinLineStyle'
import type { WithText } from '../mixins/_MixinText'
import { finder } from '../roles'
import type { ShapeAgent, ShapeCommand } from '../types'
import { Body } from './group/body'
import { isUnit } from './source'

// A symbol shows its thing from another side: the drawing is exchanged, what the user has made of it stays.

/** A cluster or a multi-part symbol. */
export interface AspectSymbol
  extends ShapeAgent,
    Omit<WithCore, keyof ShapeAgent>,
    Omit<WithText, keyof ShapeAgent>,
    WithLineStyle {
  /** Takes over the drawing of another symbol of its class. */
  adoptDrawing(other: this): void
  /** Of the parts that can be turned and stretched. */
  getTurns?(): PartTurn[]
  /** Answers those for which the symbol has no part. */
  setTurns?(turns: readonly PartTurn[]): PartTurn[]
}

const asAspect = finder<AspectSymbol>('adoptDrawing')

/** A cluster has no use for some of them, but hands them on to the next multi-part aspect. */
const KEPT_METADATA = [
  kvrMeta.view,
  kvrMeta.orderGroup,
  kvrMeta.showResizeHandles,
  kvrMeta.evidenceItemAssocArray,
]
const VEHICLE_DATA = [kvrMeta.data, kvrMeta.showData, kvrMeta.vin, kvrMeta.showVin]
const DATA_AS_LABEL = [kvrMeta.showDataText, kvrMeta.labelBehindData]
/** What aspects that can't show it keep for the next. */
const WAITING = { turns: 'turns', lengthwise: 'lengthwiseScale' }
const KEPT_ATTRIBUTES = [svgAttr.stroke, svgAttr.strokeWidth, svgAttr.opacity, svgAttr.display]

/**
 * Shows the drawing of the symbol document in place of the symbol's, by commands that join the list. Between a
 * cluster and a multi-part symbol the whole shape is replaced: then it answers the new one.
 */
export function ringNext(
  symbol: AspectSymbol,
  text: string,
  commands: ShapeCommand[],
): SVGElement | undefined {
  const next = readAspect(text)
  if (next && isMultiPart(next) !== isMultiPart(symbol)) return replaceSymbol(symbol, next, commands)
  const command = changeCommand(symbol, (shape) => ringExecute(shape, text))
  command.execute()
  commands.push(command)
  return undefined
}

function readAspect(text: string): AspectSymbol | undefined {
  const next = asAspect(symbolTextToSvgShape(text))
  return next?.coreAgent instanceof Body ? next : undefined
}

const isMultiPart = ({ node }: ShapeAgent) => node.getAttribute(kvrAttr.agent) !== agentName.cluster

function ringExecute(symbol: AspectSymbol, text: string): void {
  const next = readAspect(text)
  if (!next) return
  const before = describe(symbol)
  symbol.deleteTextChild()
  next.deleteTextChild()
  symbol.adoptDrawing(next)
  serializeMetadata(symbol.node, deserializeMetadata(next.node))
  symbol.loadMetadata()
  carryOver(before, symbol, next.node.getAttribute(svgAttr.fill))
}

function replaceSymbol(symbol: AspectSymbol, next: AspectSymbol, commands: ShapeCommand[]): SVGElement {
  const { diagramManager, command } = kavri
  const before = describe(symbol)
  const wasSelected = diagramManager.isShapeSelected(symbol.getId())
  next.node.id = diagramManager.getNextShapeId()
  symbol.node.before(next.node)
  next.deleteTextChild()
  for (const name of KEPT_ATTRIBUTES) symbol.copyAttributeTo(next.node, name)
  const evidence = symbol.getComponent(role.evidenceText)
  if (evidence) next.node.append(evidence.cloneNode(true))
  carryOver(before, next, next.node.getAttribute(svgAttr.fill))
  commands.push(new command.ShapeAdd({ idShape: next.getId(), layerName: next.getParentLayerName() }))
  symbol.deletionCommandsPrepare(commands)
  diagramManager.shapeDelete(symbol.node)
  if (wasSelected) diagramManager.shapeSelectById(next.getId())
  return next.node
}

/** What the next aspect takes over. */
function describe(symbol: AspectSymbol) {
  const text = symbol.getTextAgent()
  const rows = readRows(symbol.getMetadata(kvrMeta.data))
  // A cluster doesn't know that its label is the data, and may have got another.
  const showsData = isMultiPart(symbol) || symbol.getTextContent() === dataText(rows)
  const keys = [...KEPT_METADATA, ...(rows.length ? VEHICLE_DATA : []), ...(showsData ? DATA_AS_LABEL : [])]
  return {
    isMultiPart: isMultiPart(symbol),
    placement: symbol.coreAgent.getTransformMatrix(),
    width: symbol.getDimension('width') ?? 0,
    rotateExtra: extraRotation(symbol),
    subClass: symbol.getMetadata(kvrMeta.symbolSubClass),
    metadata: keys.map((key) => [key, symbol.getMetadata(key)] as const),
    turns: getTurns(symbol),
    scale: getScale(agentOf(symbol.core, Body)),
    lengthwise: symbol.getMetadata<ViewScale>(WAITING.lengthwise),
    strokePattern: symbol.getStrokePattern(),
    paint: {
      fill: symbol.node.getAttribute(svgAttr.fill) ?? undefined,
      fillPainted: symbol.getMetadata<string>(kvrMeta.fillPainted),
    },
    positions: symbol.getSupportedTextPositions(),
    label: {
      position: symbol.getTextPosition(),
      color: text?.getTextColor(),
      insideColor: symbol.getMetadata<string>(kvrMeta.textInSymbolColor),
    },
    text: text && {
      content: text.getTextContent(),
      size: text.getTextSize(),
      bold: text.getTextBold(),
      italic: text.getTextItalic(),
      underline: text.getTextUnderline(),
    },
  }
}

type Carried = ReturnType<typeof describe>

function getTurns(symbol: AspectSymbol): PartTurn[] {
  const shown = symbol.getTurns?.() ?? []
  const waiting = symbol.getMetadata<PartTurn[]>(WAITING.turns) ?? []
  return [...shown, ...waiting.filter(({ key }) => !shown.some((turn) => turn.key === key))]
}

function getScale(body: Body): ViewScale {
  const rect = body.getControllingRect()
  return { along: body.getWidth() / rect.Width(), across: body.getHeight() / rect.Height() }
}

/** Degrees by which the drawing is turned within its ring; that of a cluster never is. */
function extraRotation(symbol: AspectSymbol): number {
  return (isMultiPart(symbol) && Number(symbol.getMetadata(kvrMeta.rotateExtra))) || 0
}

/** `symbol` shows the new drawing already, whose own fill is given. */
function carryOver(before: Carried, symbol: AspectSymbol, ownFill: string | null): void {
  const body = agentOf(symbol.core, Body)
  const subClass = symbol.getMetadata(kvrMeta.symbolSubClass)
  const turn = extraRotation(symbol) - before.rotateExtra
  body.setTransformMatrix(before.placement)
  if (turn) body.rotate(turn, body.getMiddle())
  if (isUnit(symbol)) {
    const { scale, lengthwise } = carryScale(before, [before.subClass, subClass])
    const [along, across] = [scale.along / before.scale.along, scale.across / before.scale.across]
    if (along !== 1 || across !== 1) body.scaleNonUniform(along, across, -1)
    symbol.setMetadata(WAITING.lengthwise, lengthwise)
    const keepsScale = before.isMultiPart && isMultiPart(symbol)
    const factor = keepsScale
      ? 1
      : lengthKeepingScale([before.subClass, subClass], before.width, body.getWidth())
    if (factor !== 1) {
      body.scaleUniform(factor, -1)
      symbol.setShapeAttr(svgAttr.strokeWidth, symbol.getLineWidth() / factor)
    }
    const { fill, fillPainted } = carryPaint(before.paint, subClass, ownFill ?? undefined)
    symbol.setFillColor(fill)
    symbol.setMetadata(kvrMeta.fillPainted, fillPainted)
  }
  for (const [key, value] of before.metadata) symbol.setMetadata(key, value)
  const waiting = symbol.setTurns?.(before.turns) ?? before.turns
  symbol.setMetadata(WAITING.turns, waiting.length ? waiting : undefined)
  if (before.strokePattern) symbol.setStrokePattern(before.strokePattern)
  restoreLabel(before, symbol, Math.abs(turn) === 180)
  symbol.refreshNonCoreElements()
}

function restoreLabel({ label, positions, text }: Carried, symbol: AspectSymbol, isHalfTurn: boolean): void {
  const offered = { before: positions, after: symbol.getSupportedTextPositions() }
  const { position, color, insideColor } = carryLabel(label, offered, isHalfTurn)
  symbol.setMetadata(kvrMeta.textPosn, position)
  if (text?.content) {
    symbol.setTextContent(text.content)
    if (symbol.getTextSize() !== text.size) symbol.setTextSize(text.size)
    symbol.setTextBold(text.bold)
    symbol.setTextItalic(text.italic)
    symbol.setTextUnderline(text.underline)
    symbol.setTextColor(color)
  }
  symbol.setMetadata(kvrMeta.textInSymbolColor, insideColor)
}
