/*
 * Starts the voice side of an open project and keeps it going until it is stopped. Loading comes
 * first, then the subscriptions to the machine behind voiceRef, the drafts, the jobs and the
 * recordings, and last three background tasks which start does not wait for. The returned atoms
 * are derived from that one store or fed by the job watcher, which compares each new job list with
 * the one before and turns endings into news and flow checkpoints.
 */
import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import { inBackground } from '../../../client/logging'
import { queryClient } from '../../../client/queryClient'
import { publicModelQuery } from '../../../media/publicModels'
import { discardFlow, trackFlowCheckpoint } from '../../../online/trackFlow'
import type { News, OpenProject, ProjectWork, RunningWork } from '../../../project/work'
import { newsOf } from '../../../project/workNews'
import { learnOfFoundVoices, listFoundVoices } from './foundVoices'
import { hideMissingVoices, loadKeptVoices } from './keptVoices'
import { keepRecordings, removeOldClips } from './recording/keepRecordings'
import { takeUpBatch } from './sendVoiceBatch'
import { actionsOn, type VoiceActions } from './voiceActions'
import { voiceCreditsQuery } from './voiceCredits'
import { isActiveVoiceJob, type VoiceJob } from './voiceJob'
import { readVoiceJobs, subscribeVoiceJobs } from './voiceJobs'
import { stateOf, type VoiceWorkState } from './voiceState'
import { keepVoiceDrafts, loadVoiceStore, type VoiceStore } from './voiceStore'
import { followVoiceJobs, isAwaited } from './voiceSync'

export interface VoiceWork extends RunningWork, Pick<VoiceStore, 'voiceRef'> {
  state: ReadonlyAtom<VoiceWorkState>
  actions: VoiceActions
  /** The voice generator shows its form, in place of the list of voices. */
  isCreating: Atom<boolean>
}

/** A project's voices, which are made and fetched whatever screen the user is on. */
export const voiceWork: ProjectWork<VoiceWork> = {
  lossKey: 'voice.sendingStops',
  async start(project) {
    // A failure here rejects start, as nothing below can do without the store. The kept voices are
    // loaded before hideMissingVoices runs on them.
    const [store] = await Promise.all([loadVoiceStore(project), loadKeptVoices(project)])
    // A project opens even if one of these two fails: the rejection is swallowed, and the other is
    // not cancelled by it.
    await Promise.all([listFoundVoices(project), hideMissingVoices(project)]).catch(() => {})
    const { voiceRef, batchStatus } = store
    const isSending = createAtom(false)
    // Subscribed before start() below, so that no state the machine enters from then on is missed.
    voiceRef.subscribe((state) => isSending.set(state.hasTag('sending')))
    voiceRef.start()
    const stopSaving = keepVoiceDrafts(store)
    const news = createAtom<News | null>(null)
    const stopWatching = watchJobs(project, (latest) => news.set(latest))
    const stopFollowing = followVoiceJobs(project)
    const stopKeeping = keepRecordings(store)
    inBackground(takeUpBatch(store))
    inBackground(learnOfFoundVoices(store))
    inBackground(removeOldClips(store))
    return {
      voiceRef,
      state: createAtom(() => stateOf(store)),
      actions: actionsOn(store),
      phase: createAtom(() => {
        // Sending outranks waiting: with a batch being submitted and an earlier job still awaited,
        // the phase is 'busy'.
        if (isSending.get() || batchStatus.get().submitting) return 'busy'
        // The service goes on without us, and what is missing is fetched when the project is open again.
        return readVoiceJobs(project.id).some(isAwaited) ? 'awaiting' : 'idle'
      }),
      news,
      isCreating: createAtom(false),
      // Ends what start set up and holds a stop function for; the background tasks are not among
      // it.
      stop() {
        voiceRef.stop()
        stopSaving()
        stopWatching()
        stopFollowing()
        stopKeeping()
      },
    }
  },
}

/** Counts the voices that end. The user hears of all that are made together when the last one is done. */
function watchJobs({ id }: OpenProject, tell: (news: News) => void) {
  const idsOf = (jobs: VoiceJob[]) => jobs.map((job) => job.id)
  // Ids gathered over several changes, until no job is active. With A and B active, A completing
  // adds both and tells {}; when B then fails, the counts are 1 completed and 1 failed, and the
  // set is emptied for the next round.
  const together = new Set<string>()
  let jobs = readVoiceJobs(id)
  return subscribeVoiceJobs(id, () => {
    const before = jobs
    jobs = readVoiceJobs(id)
    const active = idsOf(before.filter(isActiveVoiceJob))
    if (jobs.filter(isActiveVoiceJob).length < active.length) {
      queryClient.invalidateQueries(voiceCreditsQuery)
      queryClient.invalidateQueries(publicModelQuery('voices')) // it may have turned out not to work
      for (const id of active) together.add(id)
      if (jobs.some(isActiveVoiceJob)) tell({})
      else {
        const count = (status: VoiceJob['status']) =>
          jobs.filter((job) => together.has(job.id) && job.status === status).length
        tell(newsOf('voiced', count('completed'), count('failed')))
        together.clear()
      }
    }
    // A job that was deleted is no longer in the list, so it gives no checkpoint; nor does one
    // without a section.
    const ended = jobs.filter(
      (job) => job.section && active.includes(job.id) && !isActiveVoiceJob(job),
    )
    for (const { status, charCount } of ended) {
      const outcome = status === 'completed' ? 'completed' : 'failed'
      trackFlowCheckpoint('voice', outcome, { chars: charCount })
    }
    if (ended.length > 0 && !jobs.some(isActiveVoiceJob)) discardFlow('voice')
  })
}
