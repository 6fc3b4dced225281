import type { PageRequest, PageResponse, Routes } from '../runtime/routes'
import type { ShellWindow } from '../runtime/shellWindow'

export interface UserOptions {
  userSettings: unknown
  gisConfiguration: unknown
  autoDrawConfiguration: unknown
}

/** Messages that pages send to the main process and that nobody answers. */
export interface PageMessages {
  'show-quick-start': []
  'show-attributions': []
  'show-about': []
  'close-for-host': [save: boolean]
  'show-error-log': []
  'show-template-management': [
    gisConfiguration: unknown,
    autoDrawConfiguration: unknown,
    userSettings: unknown,
  ]
  'show-options-dialog': []
  'update-user-options': [options: UserOptions]
}

type Handlers = { [N in keyof PageMessages]: (window: ShellWindow, ...data: PageMessages[N]) => unknown }

/** @param onError takes what goes wrong in a handler: no page waits for it */
export function receivePageMessages(
  routes: Routes,
  handlers: Handlers,
  onError: (error: unknown) => void,
): void {
  routes.add('message', ({ method, body, window }: PageRequest): PageResponse => {
    if (method !== 'POST' || !window) return { status: 403 }
    const [name, ...data] = JSON.parse(body.toString()) as [string, ...unknown[]]
    if (!Object.hasOwn(handlers, name)) return { status: 404 }
    const handle = handlers[name as keyof PageMessages] as (
      window: ShellWindow,
      ...data: unknown[]
    ) => unknown
    Promise.resolve()
      .then(() => handle(window, ...data))
      .catch(onError)
    return {}
  })
}
