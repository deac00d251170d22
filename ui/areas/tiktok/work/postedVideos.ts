import { createAtom } from '@xstate/store-react'
import { recordOf, text } from '../../../../common/checks'
import { type FileVersion, isSameVersion } from '../../../../common/files'
import { parseJsonOrNull } from '../../../../common/parseJsonOrNull'
import type { UploadJob } from '../../../../common/tiktok'
import { invokeDriveSourceKey } from '../../../client/ipcClient'
import { baseName } from '../../../kit/format'
import { recall, remember } from '../../../kit/remember'

const KEY = 'quorvane:tiktok-posted-videos'
const MOST_KEPT = 15_000

/**
 * The accounts to which videos were posted, from any project. A video is known by its name, size and
 * time: folders move, and another video may get the path of one that was deleted.
 */
const postedVideos = createAtom<Record<string, string>>(
  recordOf(text)
    .catch({})
    .parse(parseJsonOrNull(recall(KEY, text.catch('')))),
)

interface PostedVersion extends FileVersion {
  profileId: string
}

const postedVersions = createAtom(() => {
  const byName = new Map<string, PostedVersion[]>()
  for (const [sourceKey, profileId] of Object.entries(postedVideos.get())) {
    const { name, ...version } = partsOf(sourceKey)
    const versions = byName.get(name)
    if (versions) versions.push({ ...version, profileId })
    else byName.set(name, [{ ...version, profileId }])
  }
  return byName
})

/** The account to which a video was posted, also when it has been on another drive since. */
export function posterOf(sourceKey: string | null): string | undefined {
  if (sourceKey === null) return undefined
  const { name, ...version } = partsOf(sourceKey)
  const versions = postedVersions.get().get(name)
  return versions?.find((posted) => isSameVersion(posted, version))?.profileId
}

function partsOf(sourceKey: string) {
  const [mtime, size, ...name] = sourceKey.split(':').reverse()
  return { name: name.reverse().join(':'), size: Number(size), mtime: Number(mtime) }
}

/** Null when the file is away. */
export const sourceKeyOf = (path: string): Promise<string | null> =>
  invokeDriveSourceKey(path).catch(() => null)

/** The same of a file whose size and time are known. */
export const sourceKeyOfFile = (file: { path: string; size: number; modified_at: number }) =>
  `${baseName(file.path)}:${file.size}:${Math.floor(file.modified_at)}`

/** Whoever has posted a video first remains its owner. */
export function rememberPostedVideo({ sourceKey, profileId }: UploadJob): void {
  if (sourceKey === null || posterOf(sourceKey) !== undefined) return
  let entries = [...Object.entries(postedVideos.get()), [sourceKey, profileId]].slice(-MOST_KEPT)
  while (!remember(KEY, JSON.stringify(Object.fromEntries(entries))) && entries.length > 1) {
    entries = entries.slice(Math.floor(entries.length / 2))
  }
  postedVideos.set(Object.fromEntries(entries))
}
