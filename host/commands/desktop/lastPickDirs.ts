/*
 * Remembers for each kind of media the folder of the last pick, in one JSON file of the data
 * folder. The kinds behind a dialog's filters select among the stored folders, and the kind of a
 * picked file decides which entry is replaced. Failures to read or write the file don't reach the
 * caller.
 */
import { readFile } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import type { FileFilter } from '../../../common/dialogs'
import { AUDIO_EXTENSIONS, PHOTO_EXTENSIONS, VIDEO_EXTENSIONS } from '../../../common/media'
import { enqueueWrite } from '../../lib/atomicFile'
import { log } from '../../lib/log'

const withoutDot = (extension: string) => extension.replace(/^\./, '').toLowerCase()

const EXTENSIONS = {
  video: VIDEO_EXTENSIONS.map(withoutDot),
  image: PHOTO_EXTENSIONS.map(withoutDot),
  audio: AUDIO_EXTENSIONS.map(withoutDot),
  other: [] as string[],
}
export type MediaKind = keyof typeof EXTENSIONS
const MEDIA_KINDS = Object.keys(EXTENSIONS) as MediaKind[]

/** For each kind of media, the folder that the user last took such a file from, and when. */
export type LastPickDirs = Partial<Record<MediaKind, { dir: string; at: number }>>

/**
 * An extension found in no list is 'other', whose own list is empty. That holds for '' too, which
 * extname gives for a name like README.
 */
export function kindOfExtension(extension: string): MediaKind {
  const bare = withoutDot(extension)
  return MEDIA_KINDS.find((kind) => EXTENSIONS[kind].includes(bare)) ?? 'other'
}

export function kindsOfFilters(filters: FileFilter[]): MediaKind[] {
  const extensions = filters.flatMap((filter) => filter.extensions)
  if (extensions.length === 0 || extensions.includes('*')) return MEDIA_KINDS
  return [...new Set(extensions.map(kindOfExtension))]
}

/** The folder of the latest pick among these kinds. */
export function dirToOpen(dirs: LastPickDirs, kinds: MediaKind[]): string | undefined {
  const picks = kinds.flatMap((kind) => dirs[kind] ?? [])
  // The sort is stable: of picks at the same time, the one whose kind comes first in `kinds` is
  // taken. Without picks the result is undefined.
  return picks.toSorted((a, b) => b.at - a.at)[0]?.dir
}

export function withPicked(dirs: LastPickDirs, file: string, at: number): LastPickDirs {
  // Returns a copy in which only the entry of this file's kind is replaced; '/a/CLIP.MOV' at 5
  // gives video the folder '/a' and the time 5.
  return { ...dirs, [kindOfExtension(extname(file))]: { dir: dirname(file), at } }
}

const storeFile = (appDataDir: string) => join(appDataDir, 'last-pick-dirs.json')

export async function readLastPickDirs(appDataDir: string): Promise<LastPickDirs> {
  const dirs: LastPickDirs = {}
  try {
    const stored = JSON.parse(await readFile(storeFile(appDataDir), 'utf8'))
    for (const kind of MEDIA_KINDS) {
      const { dir, at } = stored[kind] ?? {}
      // An entry without a usable time is kept, but as the oldest, so that any dated pick goes
      // before it.
      if (typeof dir === 'string' && dir) dirs[kind] = { dir, at: typeof at === 'number' ? at : 0 }
    }
  } catch {
    // the first pick makes the file anew
  }
  return dirs
}

export async function writeLastPickDirs(appDataDir: string, dirs: LastPickDirs) {
  try {
    await enqueueWrite(storeFile(appDataDir), JSON.stringify(dirs))
  } catch (error) {
    // Only logged, because the user's choice is valid even if its folder can't be remembered.
    log.warn('[dialog] không lưu được vị trí chọn file gần nhất', error)
  }
}
