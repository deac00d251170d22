import { build, type Rolldown } from 'vite'
import { rootDir } from './application'

/** A script that gives a page what a module exports, as `module`. */
export async function bundle(entry: string) {
  const result = await build({
    root: rootDir,
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    define: { 'process.env.NODE_ENV': '"production"' },
    oxc: { jsx: { development: false } },
    build: { write: false, lib: { entry, formats: ['iife'], name: 'module' } },
  })
  const [{ output }] = result as [Rolldown.RolldownOutput]
  return output[0].code
}
