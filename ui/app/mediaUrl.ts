/** The address under which `img`, `video`, `audio`, `fetch` and canvas get a local file. */
export function mediaUrl(path: string): string {
  // Only Windows separates with backslashes; elsewhere one belongs to a file's name.
  const slashed = path.startsWith('/') ? path : path.replaceAll('\\', '/')
  const absolute = slashed.startsWith('/') ? slashed : `/${slashed}`
  return `/media/local${absolute.split('/').map(encodeURIComponent).join('/')}`
}
