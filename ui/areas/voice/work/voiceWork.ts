import { type Atom, createAtom } from '@xstate/store-react'
import { type ActorRefFrom, createActor } from 'xstate'
import { listOf } from '../../../../common/checks'
import { inBackground } from '../../../client/logging'
import { discardFlow, trackFlowCheckpoint } from '../../../online/trackFlow'
import { loadProjectSettings, saveProjectSettings } from '../../../project/projectDraft'
import type { OpenProject, ProjectWork, RunningWork } from '../../../project/work'
import type { PickedRecording } from './recording/referenceClip'
import { takeUpBatch, type VoiceBatchStatus, type VoiceBatchWork } from './sendVoiceBatch'
import { voiceBatchDraft } from './voiceBatchDraft'
import {
  addVoiceJobs,
  isActiveVoiceJob,
  readVoiceJobs,
  subscribeVoiceJobs,
  type VoiceJob,
  voiceJob,
} from './voiceJobs'
import { voiceMachine } from './voiceMachine'
import { loadVoiceSettings } from './voiceSettings'
import { followVoiceJobs, isAwaited, isUnfinished } from './voiceSync'

export interface VoiceWork extends RunningWork, VoiceBatchWork {
  /** The last voice that was made by itself. */
  voiceRef: ActorRefFrom<typeof voiceMachine>
  pickedRecording: Atom<PickedRecording | null>
}

/** A project's voices, which are made and fetched whatever screen the user is on. */
export const voiceWork: ProjectWork<VoiceWork> = {
  lossKey: 'voice.sendingStops',
  async start(project) {
    const { id, dir } = project
    const [storedSettings, storedBatch] = await Promise.all([
      loadVoiceSettings(project),
      loadProjectSettings(dir, 'voice-batch', voiceBatchDraft, `quorvane:voice-batch:${id}`),
      restoreJobs(project),
    ])
    const settings = createAtom(storedSettings)
    const batch = createAtom(storedBatch)
    const batchStatus = createAtom<VoiceBatchStatus>({ submitting: false, errorKey: null })
    const voiceRef = createActor(voiceMachine, { input: { projectId: id } })
    const isSending = createAtom(false)

    const subscriptions = [
      settings.subscribe((latest) => saveProjectSettings(dir, 'voice-settings', latest)),
      batch.subscribe((latest) => saveProjectSettings(dir, 'voice-batch', latest)),
      voiceRef.subscribe((state) => isSending.set(state.hasTag('sending'))),
    ]
    voiceRef.start()
    const stopWatching = watchJobs(project)
    const stopFollowing = followVoiceJobs(project)
    const batchWork = { project, settings, batch, batchStatus }
    inBackground(takeUpBatch(batchWork))
    return {
      ...batchWork,
      voiceRef,
      pickedRecording: createAtom<PickedRecording | null>(null),
      phase: createAtom(() => {
        if (isSending.get() || batchStatus.get().submitting) return 'busy'
        // The service goes on without us, and what is missing is fetched when the project is open again.
        return readVoiceJobs(id).some(isAwaited) ? 'settling' : 'idle'
      }),
      stop() {
        for (const subscription of subscriptions) subscription.unsubscribe()
        voiceRef.stop()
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

/** Keeps with the project which voices are still to arrive, and counts those of batches that end. */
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
