/*
 * Lets SVG elements answer for their agents, by adding four methods to the prototypes of the
 * listed element types on import. The methods pass the element on to the functions of `agents`, or
 * read its attribute. The global declarations and the loop must name the same types.
 */
import { kvrAttr } from '../tenum'
import { agentClassName, agentImplements, agentOf } from './agents'
import type { ShapeAgent } from './types'

/** What the elements of the drawing can be asked themselves, by host pages and geometry. */
interface AgentOperations {
  kavriAgent(): ShapeAgent
  /**
   * The raw attribute, null if absent. It can differ from the class in use: a `line` named
   * "square" is still served by "kavri.shape.line".
   */
  kavriAgentName(): string | null
  /** Declared name of the agent's class; makes no agent. */
  kavriAgentClassName(): string
  kavriAgentImplements(operation: string): boolean
}

declare global {
  interface SVGGElement extends AgentOperations {}
  interface SVGPathElement extends AgentOperations {}
  interface SVGLineElement extends AgentOperations {}
  interface SVGImageElement extends AgentOperations {}
  interface SVGCircleElement extends AgentOperations {}
  interface SVGRectElement extends AgentOperations {}
  interface SVGEllipseElement extends AgentOperations {}
  interface SVGTextElement extends AgentOperations {}
  interface SVGTSpanElement extends AgentOperations {}
  interface SVGDefsElement extends AgentOperations {}
  interface SVGPatternElement extends AgentOperations {}
}

/**
 * These must stay ordinary methods: an arrow function wouldn't receive the element as `this`.
 */
const operations: AgentOperations & ThisType<SVGElement> = {
  kavriAgent() {
    return agentOf(this)
  },
  kavriAgentName() {
    return this.getAttribute(kvrAttr.agent)
  },
  kavriAgentClassName() {
    return agentClassName(this)
  },
  kavriAgentImplements(operation) {
    return agentImplements(this, operation)
  },
}

for (const Type of [
  SVGGElement,
  SVGPathElement,
  SVGLineElement,
  SVGImageElement,
  SVGCircleElement,
  SVGRectElement,
  SVGEllipseElement,
  SVGTextElement,
  SVGTSpanElement,
  SVGDefsElement,
  SVGPatternElement,
]) {
  Object.assign(Type.prototype, operations)
}
