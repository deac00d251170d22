import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { z } from 'zod'
import { flag, maybe, recordOf } from '../../../common/checks'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import { type StartedOnComputers, type StartedVideos, startedVideo } from '../../../common/tiktok'
import { readFileGraceful } from '../../lib/atomicFile'
import { atomicWriteJson } from '../../lib/atomicWriteJson'
import { computerName } from '../../lib/computerName'

const startedVideos = recordOf(startedVideo).catch({})
const earlierVideo = startedVideo.omit({ stage: true }).extend({ isBack: maybe(flag) })
const earlierFile = z.object({ videos: recordOf(earlierVideo) }).catch({ videos: {} })

const OF_COMPUTER = /^tiktok-started-([\da-f-]{36})\.json$/

/**
 * What was started from projects, in a file for each computer: where a program keeps their folders alike, only the
 * latest copy of a file survives.
 */
export function startedFrom(appDataDir: string) {
  let naming: Promise<string> | undefined
  const nameOfThis = () =>
    (naming ??= computerName(appDataDir).catch((error) => {
      naming = undefined
      throw error
    }))
  const folderOf = (projectDir: string) => join(projectDir, '.drafts')

  return {
    async read(projectDir: string): Promise<StartedOnComputers> {
      const folder = folderOf(projectDir)
      const stored = async (name: string) =>
        parseJsonOrNull((await readFileGraceful(join(folder, name))) ?? '')
      const names = await readdir(folder).catch((error: NodeJS.ErrnoException) => {
        if (error.code === 'ENOENT') return []
        throw error
      })
      const videos: Record<string, StartedVideos> = {}
      for (const name of names) {
        const [, computer] = OF_COMPUTER.exec(name) ?? []
        if (computer) videos[computer] = startedVideos.parse(await stored(name))
      }
      const earlier = earlierFile.parse(await stored('tiktok-started.json'))
      const stillStarted = Object.entries(earlier.videos).flatMap(([id, { isBack, ...video }]) =>
        isBack ? [] : [[id, { ...video, stage: 'waiting' as const }]],
      )
      return { here: await nameOfThis(), videos, earlier: Object.fromEntries(stillStarted) }
    },

    save: async (projectDir: string, videos: StartedVideos) =>
      atomicWriteJson(
        join(folderOf(projectDir), `tiktok-started-${await nameOfThis()}.json`),
        videos,
      ),
  }
}
