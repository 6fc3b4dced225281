import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { findBrowser } from './tools/browser.mjs'
import { devEditor } from './tools/devEditor.mjs'

export default defineConfig({
  plugins: [devEditor()],
  server: { host: '127.0.0.1', port: 5180 },
  test: {
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          include: ['{src,app,tools}/**/*.test.ts'],
          exclude: ['**/*.page.test.ts', '**/node_modules/**', '**/dist/**'],
        },
      },
      {
        extends: true,
        test: {
          name: 'page',
          include: ['{src,app}/**/*.page.test.ts'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            viewport: { width: 1280, height: 800 },
            provider: playwright({ launchOptions: { executablePath: findBrowser() } }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
    ],
  },
})
