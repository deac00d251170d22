import { expect, test } from 'vitest'
import type { Area } from '../project/area'
import { AREAS } from './areas'

const files = import.meta.glob<Record<string, Area>>('../areas/*/area.ts', { eager: true })
const galleryPages = Object.keys(import.meta.glob('../areas/*/gallery/*Page.tsx'))

test.each(Object.entries(files))('%s is complete', (path, file) => {
  const area = Object.values(file)[0] as Area
  const missing = []
  if (!AREAS.includes(area)) missing.push('its name in ui/app/areas.ts')

  const hasScreen = Object.keys(area.screens).length > 0 || area.tools.some(({ screen }) => screen)
  const folder = path.replace('area.ts', 'gallery/')
  if (hasScreen && !galleryPages.some((page) => page.startsWith(folder))) {
    missing.push(`a page of its screens in ${folder}`)
  }
  expect(missing).toEqual([])
})
