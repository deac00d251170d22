/*
 * Holds the folders under `areas` to two conventions, reading them through Vite's globs, so that a
 * new area is covered without a change here. The first test looks at each `area.ts` for its entry
 * in `AREAS` and for a gallery page. The second reads the source text of the app and the areas,
 * and works out from the quoted relative paths which modules are used across a border.
 */
import { expect, test } from 'vitest'
import type { Area } from '../project/area'
import { AREAS } from './areas'

const files = import.meta.glob<Record<string, Area>>('../areas/*/area.ts', { eager: true })
const galleryPages = Object.keys(import.meta.glob('../areas/*/gallery/*Page.tsx'))

test.each(Object.entries(files))('%s is complete', (path, file) => {
  const area = Object.values(file)[0] as Area
  // Gathers what is lacking instead of stopping at the first gap, so that one failure lists it
  // all.
  const missing = []
  if (!AREAS.includes(area)) missing.push('its name in ui/app/areas.ts')

  // An area without screens and tools, one that only does work for instance, needs no gallery
  // page.
  const hasScreen = Object.keys(area.screens).length > 0 || area.tools.length > 0
  const folder = path.replace('area.ts', 'gallery/')
  if (hasScreen && !galleryPages.some((page) => page.startsWith(folder))) {
    missing.push(`a page of its screens in ${folder}`)
  }
  expect(missing).toEqual([])
})

const code = import.meta.glob<string>(
  ['../{app,areas}/**/*.{ts,tsx}', '!**/*.test.*', '!**/gallery/**'],
  { query: '?raw', import: 'default', eager: true },
)
const modules = Object.keys(import.meta.glob('../areas/*/*.{ts,tsx}'))

test('what lies directly in an area is for others too', () => {
  // Undefined for a path outside the areas, so a use from `ui/app` counts as one from elsewhere.
  const areaOf = (path: string) => /areas\/[^/]+\//.exec(path)?.[0]
  const shared = new Set<string>()
  for (const [path, text] of Object.entries(code)) {
    for (const [, source = ''] of text.matchAll(/'(\.[^']+)'/g)) {
      // The URL resolves the dots: `'../../areas/drive/DriveChip'` in
      // `ui/app/frame/ProjectSwitcher.tsx` becomes `/ui/areas/drive/DriveChip`, then
      // `../areas/drive/DriveChip`, which is the glob's key without its ending.
      const { pathname } = new URL(source, `file:///ui/app/${path}`)
      if (areaOf(pathname) !== areaOf(path)) shared.add(pathname.replace('/ui', '..'))
    }
  }
  // A test stands beside what it tests.
  const isShared = (path: string) => shared.has(path.replace(/(\.test)?\.tsx?$/, ''))
  const own = modules.filter((path) => !path.endsWith('/area.ts') && !isShared(path))
  expect(own).toEqual([]) // its place is in `work/`, or in the folder of its screen
})
