import { createAtom, type ReadonlyAtom } from '@xstate/store-react'
import { listOf } from '../../../../common/checks'
import { inBackground } from '../../../client/logging'
import { queryClient } from '../../../client/queryClient'
import { discardFlow, trackFlowCheckpoint } from '../../../online/trackFlow'
import { loadProjectSettings, saveProjectSettings } from '../../../project/projectDraft'
import type { OpenProject, ProjectWork, RunningWork } from '../../../project/work'
import { takeUpBatch } from './sendVoiceBatch'
import { actionsOn, type VoiceActions } from './voiceActions'
import { voiceCreditsQuery } from './voiceCredits'
import {
  addVoiceJobs,
  isActiveVoiceJob,
  readVoiceJobs,
  subscribeVoiceJobs,
  type VoiceJob,
  voiceJob,
} from './voiceJobs'
import { stateOf, type VoiceWorkState } from './voiceState'
import { keepVoiceDrafts, loadVoiceStore, type VoiceStore } from './voiceStore'
import { followVoiceJobs, isAwaited, isUnfinished } from './voiceSync'

export interface VoiceWork extends RunningWork, Pick<VoiceStore, 'voiceRef'> {
  state: ReadonlyAtom<VoiceWorkState>
  actions: VoiceActions
}

/** A project's voices, which are made and fetched whatever screen the user is on. */
export const voiceWork: ProjectWork<VoiceWork> = {
  lossKey: 'voice.sendingStops',
  async start(project) {
    const [store] = await Promise.all([loadVoiceStore(project), restoreJobs(project)])
    const { voiceRef, batchStatus } = store
    const isSending = createAtom(false)
    voiceRef.subscribe((state) => isSending.set(state.hasTag('sending')))
    voiceRef.start()
    const stopSaving = keepVoiceDrafts(store)
    const stopWatching = watchJobs(project)
    const stopFollowing = followVoiceJobs(project)
    inBackground(takeUpBatch(store))
    return {
      voiceRef,
      state: createAtom(() => stateOf(store)),
      actions: actionsOn(store),
      phase: createAtom(() => {
        if (isSending.get() || batchStatus.get().submitting) return 'busy'
        // The service goes on without us, and what is missing is fetched when the project is open again.
        return readVoiceJobs(project.id).some(isAwaited) ? 'settling' : 'idle'
      }),
      stop() {
        voiceRef.stop()
        stopSaving()
        stopWatching()
        stopFollowing()
      },
    }
  },
}

const underWay = listOf(voiceJob).catch([])

/** They are paid for, and the page's own storage may have lost the latest ones with a crash. */
async function restoreJobs({ id, dir }: OpenProject) {
  addVoiceJobs(id, await loadProjectSettings(dir, 'voice-jobs', underWay))
}

/** Keeps with the project which voices are still to arrive, and counts those that end. */
function watchJobs({ id, dir }: OpenProject) {
  const idsOf = (jobs: VoiceJob[]) => jobs.map((job) => job.id)
  let jobs = readVoiceJobs(id)
  return subscribeVoiceJobs(id, () => {
    const before = jobs
    jobs = readVoiceJobs(id)
    const unfinished = jobs.filter(isUnfinished)
    if (String(idsOf(unfinished)) !== String(idsOf(before.filter(isUnfinished)))) {
      saveProjectSettings(dir, 'voice-jobs', unfinished)
    }

    const active = idsOf(before.filter(isActiveVoiceJob))
    if (jobs.filter(isActiveVoiceJob).length < active.length) {
      queryClient.invalidateQueries(voiceCreditsQuery)
    }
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
