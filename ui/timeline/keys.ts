const IS_MAC = /Mac/.test(navigator.userAgent)

const NAMES: Record<string, string> = {
  'Mod+Shift+': IS_MAC ? '⇧⌘' : 'Ctrl+Shift+',
  'Mod+': IS_MAC ? '⌘' : 'Ctrl+',
  Backspace: '⌫',
  Delete: 'Del',
}

/** How the user knows keys such as "Mod+Z", where "Mod" is Ctrl, or Cmd on a Mac. */
export const keysText = (keys: string): string =>
  keys.replace(/^Mod\+Shift\+|^Mod\+|^Backspace|^Delete/, (part) => NAMES[part] ?? part)
