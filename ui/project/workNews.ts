import type { ReadonlyAtom } from '@xstate/store-react'
import { i18n } from '../i18n/i18n'
import type { News, Phase } from './work'

/** What a job makes. */
type Made = 'exported' | 'made' | 'cut' | 'voiced' | 'posted' | 'downloaded'

/** How many things have come of a job, and how many have not. Without either, the user knows: they have ended it. */
export function newsOf(made: Made, done: number, failed: number): News {
  const texts = [
    done > 0 ? i18n.t(`workNews.${made}`, { count: done }) : [],
    failed > 0 ? i18n.t('workNews.failed', { count: failed }) : [],
  ]
  return { text: texts.flat().join(' ') || undefined, hasFailed: failed > 0 }
}

interface JobFollower {
  onBegin?(): void
  onEnd(): void
}

/** Calls these whenever a job begins or ends, until the returned function is called. */
export function followJobs(phase: ReadonlyAtom<Phase>, { onBegin, onEnd }: JobFollower) {
  let before = phase.get()
  if (before === 'busy') onBegin?.()
  const following = phase.subscribe((now) => {
    const wasBusy = before === 'busy'
    before = now
    if (wasBusy === (now === 'busy')) return
    if (wasBusy) onEnd()
    else onBegin?.()
  })
  return () => following.unsubscribe()
}
