/** A name that every file system takes. */
export const toSafeFileName = (name: string): string =>
  name
    .replace(/[<>:"/\\|?*]/g, '_')
    .replaceAll('..', '_')
    .replace(/[. ]+$/, '')
    .trim() || 'untitled'
