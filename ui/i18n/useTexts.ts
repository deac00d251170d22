import { useTranslation } from 'react-i18next'
import type { Language } from './i18n'

/** Picks from texts that stand beside their screen, instead of in the catalogues. */
export const useTexts = <Texts>(texts: Record<Language, Texts>): Texts =>
  texts[useTranslation().i18n.language as Language]
