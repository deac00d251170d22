import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { z } from 'zod'
import { text } from '../../../common/checks'
import { isObject } from '../../../common/configValues'
import { type FileVersion, fileVersion, isSameVersion } from '../../../common/files'
import { invokeFsExists } from '../../client/ipcClient'

/** What was last made of a video, and from what. It is kept with the video, and goes with it. */
export const latestExport = z.object({
  /** Stands for all that the user had chosen for the video. */
  recipe: text,
  /** The video's own file, as it was then. */
  source: fileVersion,
  /** The paths of all that was made. */
  files: z.array(text),
})
export type LatestExport = z.infer<typeof latestExport>

/** The same for the same choices, also when they have been stored: there their fields change places. */
export const recipeOf = (...choices: unknown[]): string =>
  bytesToHex(sha256(utf8ToBytes(JSON.stringify(choices, withSortedFields))))

const withSortedFields = (_: string, value: unknown) =>
  isObject(value) && !Array.isArray(value)
    ? Object.fromEntries(Object.entries(value).sort(([one], [other]) => (one < other ? -1 : 1)))
    : value

/** Whether the video's file is still the same, and everything there that was made of it. */
export async function isUpToDate({ source, files }: LatestExport, present: FileVersion) {
  if (!isSameVersion(source, present)) return false
  const exist = await Promise.all(files.map((path) => invokeFsExists(path).catch(() => true)))
  return exist.every(Boolean)
}
