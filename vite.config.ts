import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

export default defineConfig({
  root: 'ui',
  base: '/',
  publicDir: '../assets',
  plugins: [react()],
  build: { outDir: '../dist/ui', emptyOutDir: true },
})
