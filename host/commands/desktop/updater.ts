import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { UpdateCheckResult } from '../../../common/updates'
import { exists } from '../../lib/files'
import { log } from '../../lib/log'
import { captureError } from '../../lib/telemetry/telemetry'
import { fetchUpdate, setUpUpdate, wasInstalled } from '../../lib/updates/installUpdate'
import { newerRelease, type ReleaseNotes } from '../../lib/updates/newerRelease'
import { TaskState } from '../../services/TaskState'
import type { Host } from '../room'

const NO_UPDATE: UpdateCheckResult = { available: false, version: null, notes: null, error: null }

const releaseKeyFile = ({ resourcesDir }: Host['folders']) => join(resourcesDir, 'releaseKey.pem')

type Copy = Pick<Host, 'isPackaged' | 'isInstalled' | 'updatesDir' | 'folders'>

/** While the application is being developed there is no update of it. */
const releaseFor = async ({ isPackaged, isInstalled }: Copy) =>
  isPackaged ? newerRelease(isInstalled) : null

/** Never fails. A version that failed to start here is not offered again. */
export async function checkForUpdate(copy: Copy): Promise<UpdateCheckResult> {
  if (copy.isPackaged && !(await exists(releaseKeyFile(copy.folders)))) {
    return { ...NO_UPDATE, error: 'no_release_key' }
  }
  try {
    const release = await releaseFor(copy)
    if (!release || (await wasInstalled(release, copy.updatesDir, '.failed'))) return NO_UPDATE
    const { version, notes } = release
    return { available: true, version, notes: normalizeReleaseNotes(notes), error: null }
  } catch (error) {
    log.warn('updater:check failed', error)
    return { ...NO_UPDATE, error: 'check_failed' }
  }
}

/** One text of all notes, in their order; null when there are none. */
function normalizeReleaseNotes(notes: ReleaseNotes): string | null {
  if (!Array.isArray(notes)) return notes?.trim() || null
  const blocks = notes.flatMap(({ version, note }) =>
    note?.trim() ? `## ${version}\n${note.trim()}` : [],
  )
  return blocks.join('\n\n').trim() || null
}

/** Answers whoever asks during an install with the outcome of that one. */
export function updateOnce(host: Host) {
  let running: Promise<void> | undefined
  return () => {
    running ??= update(host).finally(() => {
      running = undefined
    })
    return running
  }
}

/** Installs the newest version while this one still runs, then starts it in the place of this one. */
async function update(host: Host) {
  const { runToEnd, folders, updatesDir, sender, quit } = host
  const { pageGone } = host.window
  try {
    const release = await releaseFor(host)
    if (!release) throw new Error('There is no newer version.')
    if (!(await wasInstalled(release, updatesDir, '.ready'))) {
      const releaseKey = await readFile(releaseKeyFile(folders), 'utf8')
      const send = sender('updater:download_progress')
      const onBytes = (received: number, total: number | null) => send({ received, total })
      await setUpUpdate(await runToEnd(fetchUpdate(release, { updatesDir, releaseKey }, onBytes)))
    }
    // What runs is what the user agreed to stop, unless the page was lost and loaded again meanwhile:
    // then they have gone on working.
    if (
      pageGone.aborted &&
      (await runToEnd(TaskState.useSync((tasks) => tasks.hasActiveTasks())))
    ) {
      throw new Error('Something is running, so the new version takes over at the next start.')
    }
  } catch (error) {
    log.error('updater:downloadAndInstall failed', error)
    captureError('updater_install_failed', error)
    throw error
  }
  quit({ startAgain: true })
}
