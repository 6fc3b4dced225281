import type { Handle } from '../ui'
import { Localization } from '../utility/Localization'
import { toUrlWithSessionToken } from '../utility/Utility'

/** What the language of the page looks like where that differs from English. */
export function addLocaleStyles(): Handle {
  const link = document.createElement('link')
  link.rel = 'stylesheet'
  link.href = toUrlWithSessionToken(Localization.getProductResourcePath('css/base_overrides.css'))
  document.head.append(link)
  return link
}
