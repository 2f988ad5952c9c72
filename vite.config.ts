import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { chunkGroups, compileHintPlugin } from './tools/chunks.ts'
import { cataloguePlugin } from './tools/texts/cataloguePlugin.ts'

export default defineConfig({
  // Relative, so that one build works from a web server's sub-folder and from the phone's own files.
  base: './',
  cacheDir: '.cache/vite',
  plugins: [vue({ features: { optionsAPI: false } }), cataloguePlugin(), compileHintPlugin],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  build: {
    rolldownOptions: {
      output: { codeSplitting: { groups: chunkGroups } },
      // Capacitor brings stand-ins for plugins that nothing here asks for.
      treeshake: { manualPureFunctions: ['registerPlugin'] },
    },
  },
  server: { watch: { ignored: ['**/.cache/**', '**/android/**'] } },
  test: {
    environment: 'jsdom',
    include: ['{src,demo-server,tools,e2e}/**/*.test.ts'],
    env: { TZ: 'Europe/Berlin' },
    // Tests that start the app afresh import most of it, which takes a while on a busy machine.
    testTimeout: 30_000,
    restoreMocks: true,
    unstubGlobals: true,
  },
})
