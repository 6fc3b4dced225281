// @ts-check
import { findBrowser } from './browser.mjs'

/**
 * What the browser is to leave out. For each page it would start four processes: popups of the address
 * bar, which nobody sees, and one in reserve. The others are Playwright's own choice, which this list
 * replaces.
 */
const UNWANTED = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'SpareRendererForSitePerProcess',
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'LensOverlay',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'SuppressFullscreenFromUnfocusedView',
  'TcpPortRandomizationWin',
  'ThirdPartyStoragePartitioning',
  'msEdgeUpdateLaunchServicesPreferredVersion',
  'msForceBrowserSignIn',
]

/** How Playwright starts the browser for tests. */
export const launchOptions = { executablePath: findBrowser(), args: [`--disable-features=${UNWANTED}`] }
