import type { TestProject } from 'vitest/node'
import { startStandIn } from './server.testing'

/** One stand-in serves the tests in all pages. */
export default async function setup(project: TestProject) {
  const { address, close } = await startStandIn()
  project.provide('standIn', address)
  return close
}

declare module 'vitest' {
  interface ProvidedContext {
    standIn: string
  }
}
