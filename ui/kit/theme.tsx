import { createContext, type ReactNode, useContext, useEffect, useState } from 'react'

export type Theme = 'light' | 'dark' | 'system'

export const ThemeContext = createContext<{ theme: Theme; setTheme(theme: Theme): void }>({
  theme: 'system',
  setTheme: () => {},
})

export const useTheme = () => useContext(ThemeContext)

const systemPrefersDark = () => matchMedia('(prefers-color-scheme: dark)')

/** Also done by the script in the page's head, before the first frame. */
export function applyTheme(theme: Theme): void {
  const resolved = theme === 'system' ? (systemPrefersDark().matches ? 'dark' : 'light') : theme
  document.documentElement.classList.toggle('dark', resolved === 'dark')
  document.querySelector('meta[name="color-scheme"]')?.setAttribute('content', resolved)
}

interface ThemeProviderProps {
  defaultTheme?: Theme
  storageKey?: string
  children: ReactNode
}

export function ThemeProvider(props: ThemeProviderProps) {
  const { defaultTheme = 'system', storageKey = 'quorvane-theme', children } = props
  const [theme, setTheme] = useState(
    () => (localStorage.getItem(storageKey) as Theme | null) ?? defaultTheme,
  )

  useEffect(() => {
    applyTheme(theme)
    if (theme !== 'system') return
    const preference = systemPrefersDark()
    const follow = () => applyTheme('system')
    preference.addEventListener('change', follow)
    return () => preference.removeEventListener('change', follow)
  }, [theme])

  const choose = (chosen: Theme) => {
    localStorage.setItem(storageKey, chosen)
    applyTheme(chosen) // first, as what is drawn next may look which theme is in force
    setTheme(chosen)
  }
  return <ThemeContext value={{ theme, setTheme: choose }}>{children}</ThemeContext>
}
