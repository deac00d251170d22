import { createAtom } from '@xstate/store-react'
import { recordOf, text } from '../../../../common/checks'
import {
  type FileVersion,
  isSameVersion,
  makeSourceKey,
  readSourceKey,
} from '../../../../common/files'
import { parseJsonOrNull } from '../../../../common/parseJsonOrNull'
import type { PostedVideo, PostedVideos, UploadJob } from '../../../../common/tiktok'
import {
  invokeDriveSourceKey,
  invokeTiktokPostedAdd,
  invokeTiktokPostedList,
} from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { baseName } from '../../../kit/format'
import { recall } from '../../../kit/remember'

/** Where earlier versions kept them, each with its account alone. */
const EARLIER_KEY = 'quorvane:tiktok-posted-videos'

/**
 * Where videos went, from any project. A video is known by its name, size and time: folders move, and another
 * video may get the path of one that was deleted.
 */
const postedVideos = createAtom<PostedVideos>({})

const findPosted = createAtom(() => finderOf(Object.entries(postedVideos.get())))

export type FindByFile<Value> = (sourceKey: string | null) => Value | undefined

/** Finds what is known of a file among thousands, also when it has been on another drive since. */
export function finderOf<Value>(known: (readonly [sourceKey: string, Value])[]): FindByFile<Value> {
  const byName = new Map<string, (FileVersion & { value: Value })[]>()
  for (const [sourceKey, value] of known) {
    const { name, ...version } = readSourceKey(sourceKey)
    const versions = byName.get(name)
    if (versions) versions.push({ ...version, value })
    else byName.set(name, [{ ...version, value }])
  }
  return (sourceKey) => {
    if (sourceKey === null) return undefined
    const { name, ...version } = readSourceKey(sourceKey)
    return byName.get(name)?.find((other) => isSameVersion(other, version))?.value
  }
}

/** Fails while the host can't tell. */
export async function knowPostedVideos(): Promise<void> {
  const kept = await invokeTiktokPostedList()
  const posted = kept ?? storedInBrowser()
  if (!kept && Object.keys(posted).length > 0) await invokeTiktokPostedAdd(posted)
  postedVideos.set({ ...posted, ...postedVideos.get() })
}

function storedInBrowser(): PostedVideos {
  const accounts = recordOf(text)
    .catch({})
    .parse(parseJsonOrNull(recall(EARLIER_KEY, text.catch(''))))
  return Object.fromEntries(
    Object.entries(accounts).map(([sourceKey, profileId]) => [
      sourceKey,
      { profileId, projectId: null, postedAt: 0 },
    ]),
  )
}

/** Where a video was posted. */
export const postingOf: FindByFile<PostedVideo> = (sourceKey) => findPosted.get()(sourceKey)

/** Whether two keys are of one file, also when it has been on another drive since. */
export function isSameFile(one: string | null | undefined, other: string | null): boolean {
  if (!one || !other) return false
  const [parts, others] = [readSourceKey(one), readSourceKey(other)]
  return parts.name === others.name && isSameVersion(parts, others)
}

/** Null when the file is away. */
export const sourceKeyOf = (path: string): Promise<string | null> =>
  invokeDriveSourceKey(path).catch(() => null)

/** The same of a file whose size and time are known. */
export const sourceKeyOfFile = (file: { path: string; size: number; modified_at: number }) =>
  makeSourceKey({ name: baseName(file.path), size: file.size, mtime: file.modified_at })

/** Whoever has posted a video first remains its owner. */
export function rememberPostedVideo(
  { sourceKey, profileId, updatedAt }: UploadJob,
  projectId: string,
): void {
  if (sourceKey === null || postingOf(sourceKey) !== undefined) return
  const posted = { [sourceKey]: { profileId, projectId, postedAt: Date.parse(updatedAt) || 0 } }
  postedVideos.set((all) => ({ ...all, ...posted }))
  inBackground(invokeTiktokPostedAdd(posted))
}
