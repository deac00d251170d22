import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

/** The splash is seen before the page has loaded anything else. */
const drawWordmark = (page: string) =>
  page.replace('<use href="/wordmark.svg#wordmark" />', () =>
    readFileSync(join(import.meta.dirname, 'assets/wordmark.svg'), 'utf8'),
  )

export default defineConfig({
  root: join(import.meta.dirname, 'ui'),
  base: '/',
  publicDir: '../assets',
  plugins: [react(), tailwindcss(), { name: 'splash', transformIndexHtml: drawWordmark }],
  build: {
    outDir: '../dist/ui',
    emptyOutDir: true,
    chunkSizeWarningLimit: 4000, // the page comes from this computer
    rolldownOptions: {
      checks: { bundlerTimings: false }, // slow computers would be told of them
      onwarn: (warning, warn) => {
        // Libraries write "use no memo" and the like for tools that aren't used here.
        const isUsual = warning.code === 'MODULE_LEVEL_DIRECTIVE'
        // The gallery shows all screens at once, which the application loads on demand.
        const isOfGallery = warning.code === 'INEFFECTIVE_DYNAMIC_IMPORT'
        if (!isUsual && !isOfGallery) warn(warning)
      },
    },
  },
})
