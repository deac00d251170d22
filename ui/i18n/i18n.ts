import i18next from 'i18next'
import { initReactI18next } from 'react-i18next'
import { z } from 'zod'
import { recall, remember } from '../kit/remember'
import en from './en.json'
import vi from './vi.json'

export type Language = 'vi' | 'en'

/** Each language is named in itself. */
export const LANGUAGE_OPTIONS: { code: Language; label: string; flag: string }[] = [
  { code: 'vi', label: 'Tiếng Việt', flag: '🇻🇳' },
  { code: 'en', label: 'English', flag: '🇺🇸' },
]

const LANGUAGE_KEY = 'quorvane:language'

export const storedLanguage = (): Language => recall(LANGUAGE_KEY, z.enum(['vi', 'en']).catch('vi'))

/** Stored before the switch, so that a choice survives even when the switch fails. */
export async function switchLanguage(language: Language): Promise<void> {
  remember(LANGUAGE_KEY, language)
  await i18n.changeLanguage(language)
}

declare module 'i18next' {
  interface CustomTypeOptions {
    resources: { translation: typeof en }
  }
}

export const i18n = i18next.createInstance()

// The page's language also decides how a screen reader pronounces it.
i18n.on('languageChanged', (language) => {
  document.documentElement.lang = language
})

i18n.use(initReactI18next).init({
  resources: { en: { translation: en }, vi: { translation: vi } },
  lng: storedLanguage(),
  fallbackLng: 'en',
  interpolation: { escapeValue: false }, // React escapes what it shows
  initAsync: false, // the first screen finds its texts
})
