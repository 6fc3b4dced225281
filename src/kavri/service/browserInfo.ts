/*
 * Writes facts about the browser, window and screen as text with one fact to a line, read anew at
 * each call. ExceptionLog puts it below its entries, and the page's address loses its query first.
 */
import { withoutQueries } from './stackTrace'

/**
 * On a page without frames, 'Window ' with the name 'length' gives 'Window length: 0'. A property
 * that the browser lacks is written as undefined and doesn't fail.
 */
const labelled = (prefix: string, source: object, names: readonly string[]) =>
  names.map((name) => `${prefix}${name}: ${Reflect.get(source, name)}`)

/** The browser and its window, for an error report. */
export function describeBrowser(): string {
  const { appCodeName, appName, appVersion, cookieEnabled, platform, userAgent } = navigator
  return [
    '----- Browser Info -----',
    `Browser CodeName: ${appCodeName}`,
    `Browser Name: ${appName}`,
    `Browser Version: ${appVersion}`,
    `Cookies Enabled: ${cookieEnabled}`,
    `Platform: ${platform}`,
    `User-agent header: ${userAgent}`,
    ...labelled('Window ', window, ['innerHeight', 'innerWidth', 'length']),
    `Window location: ${withoutQueries(location.href)}`,
    ...labelled('Window ', window, ['name', 'outerHeight', 'outerWidth', 'pageXOffset', 'pageYOffset']),
    ...labelled('Window ', window, ['screenLeft', 'screenTop', 'screenX', 'screenY']),
    ...labelled('Screen ', screen, [
      'availHeight',
      'availWidth',
      'colorDepth',
      'height',
      'pixelDepth',
      'width',
    ]),
    `Is touch device: ${'ontouchstart' in document ? 'yes' : 'no'}`,
  ].join('\n')
}
