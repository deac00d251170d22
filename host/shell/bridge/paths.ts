/** The host's `join`, `resolve`, `dirname` and `sep`, which the page needs without waiting for an answer. */
export function hostPaths(platform: string) {
  const windows = platform === 'win32'
  const sep = windows ? '\\' : '/'
  const separators = windows ? /[\\/]+/ : /\/+/
  // A drive letter or a network share, and the separator behind it.
  const rootPattern = windows ? /^(?:[\\/]{2}[^\\/]+[\\/]+[^\\/]+|[a-z]:)?[\\/]*/i : /^\/*/

  function parse(path: string) {
    const found = rootPattern.exec(path)?.[0] ?? ''
    const isAbsolute = separators.test(found.slice(-1))
    const drive = found.replace(windows ? /[\\/]+$/ : /\/+$/, '')
    const root = drive.split('/').join(sep) + (isAbsolute ? sep : '')
    const segments = path.slice(found.length).split(separators)
    return { root, isAbsolute, segments: segments.filter((segment) => segment !== '') }
  }

  function join(...parts: string[]) {
    const path = parts.filter((part) => part !== '').join(sep)
    const { root, isAbsolute, segments } = parse(path)
    const kept: string[] = []
    for (const segment of segments) {
      if (segment === '..' && kept.length > 0 && kept.at(-1) !== '..') kept.pop()
      else if (segment !== '.' && !(segment === '..' && isAbsolute)) kept.push(segment)
    }
    const end = kept.length > 0 && separators.test(path.slice(-1)) ? sep : ''
    return root + kept.join(sep) + end || '.'
  }

  return {
    sep,
    join,
    resolve: (folder: string, path: string) =>
      parse(path).isAbsolute ? join(path, '.') : join(folder, path, '.'),
    dirname(path: string) {
      const { root, segments } = parse(path)
      return root + segments.slice(0, -1).join(sep) || '.'
    },
  }
}

/** The path of the address under which the page gets a local file. */
export function mediaPath(path: string): string {
  // Only Windows separates with backslashes; elsewhere one belongs to a file's name.
  const slashed = path.startsWith('/') ? path : path.replaceAll('\\', '/')
  const absolute = slashed.startsWith('/') ? slashed : `/${slashed}`
  return `/media/local${absolute.split('/').map(encodeURIComponent).join('/')}`
}
