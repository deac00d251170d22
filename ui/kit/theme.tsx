/*
 * Keeps the user's choice of theme and puts the look that follows from it on the document.
 * ThemeProvider reads the stored choice when it mounts; from then on a choice goes to the storage,
 * to the document and to the React state, in this order. The context carries the choice itself,
 * which may be `system`, while the `dark` class on the root element tells the result.
 */
import { createContext, type ReactNode, useContext, useEffect, useState } from 'react'
import { z } from 'zod'
import { prefersLessMotion } from './prefersLessMotion'
import { recall, remember } from './remember'

export type Theme = 'light' | 'dark' | 'system'

const STORAGE_KEY = 'quorvane-theme'

/** What the user has chosen. */
export const storedTheme = (storageKey = STORAGE_KEY): Theme | null =>
  recall(storageKey, z.enum(['light', 'dark', 'system']).nullable().catch(null))

export const THEME_OPTIONS = [
  { value: 'light', labelKey: 'settings.themeLight' },
  { value: 'dark', labelKey: 'settings.themeDark' },
  { value: 'system', labelKey: 'settings.themeSystem' },
] as const satisfies { value: Theme; labelKey: string }[]

interface ThemeSettings {
  theme: Theme
  setTheme(theme: Theme): void
  /** For a user who chooses: the old look fades into the new one. */
  switchTheme(theme: Theme): void
}

export const ThemeContext = createContext<ThemeSettings>({
  theme: 'system',
  // Outside a provider a choice is ignored instead of throwing.
  setTheme: () => {},
  switchTheme: () => {},
})

export const useTheme = () => useContext(ThemeContext)

const systemPrefersDark = () => matchMedia('(prefers-color-scheme: dark)')

/**
 * For `system` the answer holds only at the moment of the call; ThemeProvider listens for later
 * changes.
 */
export function resolveTheme(theme: Theme): 'light' | 'dark' {
  if (theme !== 'system') return theme
  return systemPrefersDark().matches ? 'dark' : 'light'
}

/** Also done by the script in the page's head, before the first frame. */
export function applyTheme(theme: Theme): void {
  const resolved = resolveTheme(theme)
  document.documentElement.classList.toggle('dark', resolved === 'dark')
  document.querySelector('meta[name="color-scheme"]')?.setAttribute('content', resolved)
}

interface ThemeProviderProps {
  defaultTheme?: Theme
  storageKey?: string
  children: ReactNode
}

export function ThemeProvider(props: ThemeProviderProps) {
  const { defaultTheme = 'system', storageKey = STORAGE_KEY, children } = props
  // Null, for nothing stored or something unusable, gives way to the default, which isn't written
  // back. A `storageKey` that changes later isn't read.
  const [theme, setTheme] = useState(() => storedTheme(storageKey) ?? defaultTheme)

  useEffect(() => {
    // Repeats what `choose` did, but on mount nothing else here applies the theme.
    applyTheme(theme)
    if (theme !== 'system') return
    const preference = systemPrefersDark()
    const follow = () => applyTheme('system')
    preference.addEventListener('change', follow)
    return () => preference.removeEventListener('change', follow)
  }, [theme])

  const choose = (chosen: Theme) => {
    // A full storage doesn't stop the choice: it then lasts until the page is left.
    remember(storageKey, chosen)
    applyTheme(chosen) // first, as what is drawn next may look which theme is in force
    setTheme(chosen)
  }
  const switchTheme = (chosen: Theme) => {
    // Has to be read before `choose`, which already changes the class that the background may
    // depend on.
    const oldBackground = getComputedStyle(document.body).backgroundColor
    choose(chosen)
    if (!prefersLessMotion()) fadeOut(oldBackground)
  }
  return <ThemeContext value={{ theme, setTheme: choose, switchTheme }}>{children}</ThemeContext>
}

/** Lays a colour over the window and lets it fade away. */
function fadeOut(color: string): void {
  const cover = document.createElement('div')
  cover.style.cssText = `position: fixed; inset: 0; z-index: 9999; pointer-events: none; background: ${color}`
  document.body.append(cover)
  const fading = cover.animate({ opacity: [1, 0] }, { duration: 150, easing: 'ease-out' })
  // The animation keeps no end state: once over, the cover would be opaque again and hide the page
  // if it weren't removed.
  fading.onfinish = () => cover.remove()
}
