import { readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { Effect } from 'effect'
import { z } from 'zod'
import { flag, maybe, recordOf } from '../../../common/checks'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import { type StartedOnComputers, type StartedVideos, startedVideo } from '../../../common/tiktok'
import { enqueue, readFileGraceful, readIfThere, writeFileAtomic } from '../../lib/atomicFile'
import { atomicWriteJson } from '../../lib/atomicWriteJson'
import { computerName } from '../../lib/computerName'
import { log } from '../../lib/log'
import { tryIo, whileInUse } from '../../lib/tryIo'

const OF_COMPUTER = /^tiktok-started-([\da-f-]{36})\.json$/
const DAY_MS = 24 * 3600_000
/** Long after the last computer has learnt that a video is no longer in its draft. */
const KEPT_MS = 90 * DAY_MS
/**
 * Each computer writes its file whenever it opens the project. Nobody has to wait for one that hasn't for so long: if
 * it does so again, it waits itself.
 */
const GIVEN_UP_MS = 7 * DAY_MS

const startedVideos = recordOf(startedVideo).catch({})

/** Earlier versions keep one file for all computers, and know no other. */
const EARLIER = 'tiktok-started.json'
const earlierVideo = startedVideo.omit({ stage: true }).extend({ isBack: maybe(flag) })
const earlierFile = z.object({ videos: recordOf(earlierVideo) }).catch({ videos: {} })
const earlierVideos = (text: string | null) => earlierFile.parse(parseJsonOrNull(text ?? '')).videos

const withoutOld = <Video extends { at: number }>(videos: Readonly<Record<string, Video>>) =>
  Object.fromEntries(Object.entries(videos).filter(([, { at }]) => at > Date.now() - KEPT_MS))

/** Undefined where it can't be read. */
const textOf = (file: string) =>
  Effect.runPromise(whileInUse(tryIo(() => readFileGraceful(file)))).catch((error) => {
    log.warn(`[tiktok:started] can't be read: ${file}`, error)
    return undefined
  })

/**
 * What was started from projects, in a file for each computer: where a program keeps their folders alike, only the
 * latest copy of a file survives.
 */
export function startedFrom(appDataDir: string) {
  const folderOf = (projectDir: string) => join(projectDir, '.drafts')

  async function read(projectDir: string): Promise<StartedOnComputers> {
    const here = await computerName(appDataDir)
    const folder = folderOf(projectDir)
    const names = await readdir(folder).catch((error: NodeJS.ErrnoException) => {
      if (error.code === 'ENOENT') return []
      throw error
    })
    const videos: Record<string, StartedVideos> = {}
    let [isShared, isUnread] = [false, false]
    for (const name of names) {
      const [, computer] = OF_COMPUTER.exec(name) ?? []
      if (!computer) continue
      const file = join(folder, name)
      const text = await textOf(file)
      videos[computer] = startedVideos.parse(parseJsonOrNull(text ?? ''))
      if (computer === here || (await stat(file)).mtimeMs < Date.now() - GIVEN_UP_MS) continue
      isShared = true
      isUnread ||= text === undefined
    }
    const earlier = Object.entries(earlierVideos((await textOf(join(folder, EARLIER))) ?? null))
    const stillStarted = earlier.flatMap(([id, { isBack, ...video }]) =>
      isBack ? [] : [[id, { ...video, stage: 'waiting' as const }]],
    )
    return { here, videos, isShared, isUnread, earlier: Object.fromEntries(stillStarted) }
  }

  async function save(projectDir: string, own: StartedVideos) {
    const folder = folderOf(projectDir)
    const name = `tiktok-started-${await computerName(appDataDir)}.json`
    await atomicWriteJson(join(folder, name), withoutOld(own))
    await tellEarlier(join(folder, EARLIER), own)
  }

  return { read, save }
}

const tellEarlier = (file: string, own: StartedVideos) =>
  enqueue(file, async () => {
    const known = earlierVideos(await readIfThere(file))
    const news = Object.entries(own).filter(([id, { at }]) => at > (known[id]?.at ?? 0))
    if (news.length === 0) return
    const told = news.map(([id, { stage, ...video }]) => [
      id,
      { ...video, isBack: stage === 'back' },
    ])
    const videos = withoutOld({ ...known, ...Object.fromEntries(told) })
    await writeFileAtomic(file, JSON.stringify({ videos }))
  })
