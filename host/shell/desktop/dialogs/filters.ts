import type { FileFilter } from '../../../../common/dialogs'

/** Every extension that the filters let through; none when they let all files through. */
export function allowedExtensions(filters: FileFilter[] = []) {
  const extensions = filters.flatMap((filter) => filter.extensions)
  return extensions.includes('*') ? [] : extensions
}

/** For Linux, which tells capital letters apart: cameras name their files IMG_0001.MP4. */
export const filePatterns = ({ extensions }: FileFilter) =>
  extensions
    .flatMap((extension) =>
      extension === '*' ? '*' : [`*.${extension}`, `*.${extension.toUpperCase()}`],
    )
    .join(' ')

/** A bar parts names from patterns wherever filters are given as text. */
export const filterName = ({ name }: FileFilter) => name.replaceAll('|', ' ')
