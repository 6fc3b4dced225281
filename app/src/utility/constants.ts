import { version } from '../../../package.json'

export const appVersion: string = version
export const appMajorVersion = version.split('.').slice(0, 2).join('.')

export const is64Bit = /64|s390x/.test(process.arch)

/** Names the per-user and machine-wide folders of the program. */
export const appName = `Lintrova Draw NET ${appMajorVersion}`

export const constants = Object.freeze({
  /** In milliseconds. */
  ONE_SECOND: 1000,
  /** In bytes. */
  ONE_MB: 1_048_576,
  DEFAULT_LOCALE: 'en-US',
  /** Folder of the template database, in the per-user data folder. */
  TEMPLATE_DB_FOLDER_NAME: 'templates',
  /** Templates folder of the install folder and of the default place for custom templates. */
  TEMPLATE_FOLDER_NAME: 'templates',
  /** Folder of the built-in templates, with one subfolder for each locale. */
  ZUV_TEMPLATE_FOLDER_NAME: 'LintrovaDraw',
})

/** The only codes with which the program ends. */
export const exitCodes = Object.freeze({
  success: 0,
  apiVersionUnsupported: 3,
  apiInitFailed: 4,
  invalidCommandLineArguments: 5,
  exception: 200,
})
