import { join } from 'node:path'
import { constants } from '../utility/constants'
import { globals } from '../utility/globals'
import { getUserDataPath } from '../utility/paths'
import { TemplateDatabase } from './TemplateDatabase'

let database: TemplateDatabase | undefined

export function openTemplateDatabase(): TemplateDatabase {
  database ??= new TemplateDatabase(
    join(getUserDataPath(), constants.TEMPLATE_DB_FOLDER_NAME),
    globals.locale,
  )
  return database
}

/** Every change is on the disk by the time it ends, so there is nothing to write here. */
export function closeTemplateDatabase(): void {
  database = undefined
}
