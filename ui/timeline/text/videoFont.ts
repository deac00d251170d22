import './videoFont.css'

/**
 * For all texts on videos, as in a style sheet. Emoji come before the system's own letters, for some of
 * its fonts have plain ones without colours.
 */
export const TEXT_FONT_STACK =
  '"Be Vietnam Pro", "Apple Color Emoji", "Segoe UI Emoji", "Noto Color Emoji", system-ui, sans-serif'

/** Some keyboards write accents as signs of their own; the font has these letters only as a whole. */
export const withWholeLetters = (text: string) => text.normalize('NFC')
