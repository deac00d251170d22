import type { ReadonlyAtom } from '@xstate/store-react'
import type { FileVersion } from '../../common/files'
import { inBackground } from '../client/logging'
import type { VideoFault } from '../media/videoFiles'
import { versionOf } from './fileVersion'
import { hearDeleted, hearMade } from './madeFiles'

interface WatchedFile {
  path: string
  fault?: VideoFault
}

interface Watching<File> {
  /** Learns anew how long a video is, or why it can't be used. */
  measure(path: string): Promise<void>
  /** Called at each look, once the file is measured, if it is there. */
  onSeen?(file: File, version: FileVersion): Promise<void>
}

const LOOK_AGAIN_AFTER_MS = 2000

/**
 * Looks at all files when the project opens, when the user comes back to the window, and when a tool has
 * made or deleted some: they may be missing, or others. Until the returned function is called, it keeps
 * looking at those that can't be used: their drive may come back, or they are still being copied.
 */
export function watchFiles<File extends WatchedFile>(
  files: ReadonlyAtom<File[]>,
  { measure, onSeen }: Watching<File>,
): () => void {
  /** The state of each file at the last look. */
  const seen = new Map<string, string>()
  let timer: ReturnType<typeof setTimeout> | undefined
  let isStopped = false
  const faulty = () => files.get().filter(({ fault }) => fault)

  async function look(file: File) {
    const version = await versionOf(file.path).catch(() => null)
    const state = version ? `${version.size} ${version.mtime}` : 'gone'
    if (state !== seen.get(file.path)) {
      seen.set(file.path, state)
      await measure(file.path)
    }
    if (version) await onSeen?.(file, version)
  }

  function lookAtAll() {
    for (const file of files.get()) inBackground(look(file))
  }

  async function lookAgain() {
    await Promise.all(faulty().map(look))
    timer = undefined
    planLook()
  }

  function planLook() {
    if (isStopped || timer !== undefined || faulty().length === 0) return
    timer = setTimeout(() => inBackground(lookAgain()), LOOK_AGAIN_AFTER_MS)
  }

  const subscription = files.subscribe(planLook)
  const stopHearing = [hearMade(lookAtAll), hearDeleted(lookAtAll)]
  addEventListener('focus', lookAtAll)
  lookAtAll()
  return () => {
    isStopped = true
    subscription.unsubscribe()
    for (const stop of stopHearing) stop()
    removeEventListener('focus', lookAtAll)
    clearTimeout(timer)
  }
}
