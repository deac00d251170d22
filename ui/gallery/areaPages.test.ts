/*
 * Checks that an area with a screen, its own or one of its tools', has at least one gallery page,
 * judged by file paths alone.
 */
import { expect, test } from 'vitest'
import type { Area } from '../project/area'

/** By area; of its pages only the names are needed. */
const pages = Object.keys(import.meta.glob('../areas/*/gallery/*Page.tsx'))
const areas = import.meta.glob<Record<string, Area>>('../areas/*/area.ts', { eager: true })

test.each(Object.entries(areas))('%s shows its screens in the gallery', (path, file) => {
  const hasScreens = Object.values(file).some(
    ({ screens, tools }) => Object.keys(screens).length > 0 || tools.some(({ screen }) => screen),
  )
  // `../areas/x/area.ts` becomes `../areas/x/gallery/`, which the paths of its pages start with.
  const folder = path.replace('area.ts', 'gallery/')
  if (hasScreens) expect(pages.some((page) => page.startsWith(folder))).toBe(true)
})
