import { z } from 'zod'
import { number } from './checks'

/** One project, the same record in the registry and in the project's own `project.json`. */
export interface ProjectMeta {
  id: string
  name: string
  /** Milliseconds since the epoch, as is `updatedAt`. */
  createdAt: number
  updatedAt: number
  /** The project folder; absent for the "default" project, which lives in the per-user data folder. */
  dir?: string
  /** Its folder is still to be made. */
  isUnmade?: true
  /** When a folder that was not made here got into the list, in milliseconds since the epoch. */
  takenUpAt?: number
}

export interface ProjectStats {
  id: string
  /** The number of video files, as `voices` is that of audio files. */
  videos: number
  voices: number
  /** The project's folder isn't where it was. */
  isMissing?: true
}

/** A folder or a file that has another place now. */
export interface Move {
  from: string
  to: string
}

/** A project that is in the list again, with all that was found in a new place. */
export interface TakenUpProject {
  project: ProjectMeta
  moves: Move[]
}

export interface ProjectFile {
  /** What the user knows the file by; a normalised copy bears the name of its source. */
  name: string
  path: string
  file_type: 'video' | 'audio'
  /** In bytes. */
  size: number
  /** Milliseconds since the epoch; may carry a fraction. */
  modified_at: number
}

export interface ProjectFiles {
  inputs: ProjectFile[]
  outputs: ProjectFile[]
}

/**
 * The settings and the unfinished work that are kept with a project, each with the number of its form. It goes up with
 * every change of that: what has a higher number is left alone, for a save would drop whatever is not known here.
 */
export const DRAFT_VERSIONS = {
  pools: 1,
  editor: 1,
  scene: 2,
  title: 2,
  'title-pictures': 1,
  'tiktok-compose': 3,
  'batch-outputs': 2,
  'batch-settings': 1,
  voices: 1,
  'voice-jobs': 1, // the voices of earlier versions
  'voice-settings': 1,
  'voice-batch': 1,
  'tiktok-downloads': 1,
  'edited-videos-names': 1,
  'title-card-names': 1,
} as const
export type DraftName = keyof typeof DRAFT_VERSIONS

/** Any draft of the first form, and from the second on one that says its number. */
export type StoredDraft<Name extends DraftName> = (typeof DRAFT_VERSIONS)[Name] extends 1
  ? unknown
  : { version: (typeof DRAFT_VERSIONS)[Name] }

const numbered = z.object({ version: number }).catch({ version: 1 })

/** Whether a later version of the application has stored this draft, in a form that is not known here. */
export const isNewerDraft = (name: DraftName, stored: unknown): boolean =>
  numbered.parse(stored).version > DRAFT_VERSIONS[name]

/** Where a draft lies in its project, without its ending `.json`. */
export function draftPlace(name: DraftName): string {
  if (name === 'pools') return 'media-pool'
  return name === 'editor' ? 'editor/scene' : `.drafts/${name}`
}

export const VIDEOS_DIR = 'videos'
export const VOICES_DIR = 'voices'
export const EDITED_VIDEOS_DIR = 'edited-videos'
export const TITLE_CARD_DIR = 'title-card'
export const TIKTOK_DOWNLOADS_DIR = 'tiktok-downloads'
/** What the video editor has made, as long as the user saves it nowhere else. */
export const EDITOR_VIDEOS_DIR = 'editor-videos'
/** Copies of what the video editor plays, each in a folder named after its asset. */
export const EDITOR_MEDIA_DIR = 'editor/media'

/** What earlier versions called the folders, and what they are called now. */
export const LEGACY_DIRS = [
  ['output', VIDEOS_DIR],
  ['voice', VOICES_DIR],
  ['scenes', EDITED_VIDEOS_DIR],
] as const

const jsonEscaped = (text: string) => JSON.stringify(text).slice(1, -1)

/**
 * Renames a file or folder of the project in every path that a JSON text holds, without parsing it.
 * `oldName` matches whole path elements only: `output` leaves `outputs` alone.
 */
export function rewriteLegacyPaths(
  text: string,
  projectDir: string,
  oldName: string,
  newName: string,
  separator: string,
) {
  const oldPath = jsonEscaped(projectDir + separator + oldName)
  const newPath = jsonEscaped(projectDir + separator + newName)
  // A function as replacement, since "$&" and the like may occur in a folder's name.
  return [jsonEscaped(separator), '"'].reduce(
    (result, end) => result.replaceAll(oldPath + end, () => newPath + end),
    text,
  )
}

/** Whether a path is that of a folder, or leads into it. Somebody else's file may name one that leads out again. */
export const isWithin = (folder: string, path: string): boolean =>
  path.startsWith(folder) &&
  /^(?:[/\\](?!\.\.(?:[/\\]|$))[^/\\]*)*$/.test(path.slice(folder.length))

/** The path of the same file after some folders have moved. */
export function movedPath(path: string, moves: readonly Move[]): string {
  const move = moves.find(({ from }) => isWithin(from, path))
  return move ? move.to + path.slice(move.from.length) : path
}

/**
 * Gives every text in stored JSON that is a path its new place. A clip also keeps its first path, by
 * which the videos that were made of it are known. Answers null where nothing changes.
 */
export function withMovedPaths(json: string, newPath: (path: string) => string): string | null {
  let isChanged = false
  function follow(this: { firstPath?: string }, key: string, value: unknown) {
    if (typeof value !== 'string' || key === 'firstPath') return value
    const moved = newPath(value)
    if (moved === value) return value
    isChanged = true
    if (key === 'originalPath') this.firstPath ??= value
    return moved
  }
  try {
    const followed = JSON.parse(json, follow)
    return isChanged ? JSON.stringify(followed) : null
  } catch {
    return null
  }
}
