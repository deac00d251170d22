import { toast } from 'sonner'
import { isWaiting } from '../../../../common/tiktok/outcome'
import { i18n } from '../../../i18n/i18n'
import { isReplacedBy } from '../../../project/outputNames'
import { workIn } from '../../../project/work'
import { tiktokWork } from './tiktokWork'

/** Puts back into their drafts what waits at these places and was to be replaced, but for files that were made. */
export function leaveToUser(projectDir: string, missing: string[], made: string[]): void {
  const work = workIn(projectDir, tiktokWork)
  const waiting = (work?.state.get().rows ?? []).filter(
    (row) =>
      isWaiting(row) &&
      !made.includes(row.videoPath) &&
      missing.some((path) => isReplacedBy(path, row.videoPath)),
  )
  if (waiting.length === 0) return
  work?.actions.cancelVideos(waiting.map(({ id }) => id))
  const text = i18n.t('exportWorkflow.replace.takenBack', { count: waiting.length })
  // Nothing is posted until the user starts it again.
  toast.warning(text, { duration: Infinity, closeButton: true })
}
