import { assign, fromCallback, fromPromise, setup } from 'xstate'
import { reportError } from '../../../client/logging'
import { trackFlowEnd, trackFlowStart } from '../../../online/trackFlow'
import { uploadReference } from './uploadReference'
import {
  buildVoiceSubmitBody,
  originOf,
  recordingOf,
  submitJob,
  type VoiceSubmitForm,
} from './voiceClient'
import { newVoiceJobs, type VoiceJob } from './voiceJob'
import { addVoiceJobs, readVoiceJobs, subscribeVoiceJobs } from './voiceJobs'
import { accepted, problemIn, type VoiceProblem } from './voiceProblem'
import { ASK_EVERY_MS } from './voiceSync'

interface VoiceInput {
  projectId: string
}

interface VoiceContext extends VoiceInput {
  /** As it was last sent. */
  pendingForm: VoiceSubmitForm | null
  /** Names the recording that was uploaded for it. */
  refAudioKey: string | null
  /** Of the voice as the service has accepted it. All else is in the project's list of jobs. */
  jobId: string | null
  /** Why there is no such voice. */
  problem: VoiceProblem | null
}

type VoiceEvent =
  | { type: 'SUBMIT'; form: VoiceSubmitForm }
  | { type: 'RESET' }
  /** The job as the list has it now; none when the user has deleted it. */
  | { type: 'JOB_CHANGED'; job?: VoiceJob }

const NOTHING = { pendingForm: null, refAudioKey: null, jobId: null, problem: null }

/** The job is in the list as soon as the service has accepted it, whatever became of the machine. */
async function submit({ input }: { input: VoiceContext }): Promise<string> {
  const { projectId, pendingForm, refAudioKey } = input
  if (!pendingForm) throw new Error('There is nothing to send.')
  const { jobId, queuePosition } = accepted(
    await submitJob(buildVoiceSubmitBody({ pendingForm, refAudioKey })),
    'voice.errors.submitFailed',
  )
  const { kind, text } = pendingForm
  addVoiceJobs(
    projectId,
    newVoiceJobs([{ id: jobId, kind, text, queuePosition }], recordingOf(pendingForm)),
  )
  return jobId
}

/** Tells how the job stands in the list, and then of each change, which every answer of the service is. */
const followJob = fromCallback<VoiceEvent, VoiceContext>(({ input, sendBack }) => {
  let last: VoiceJob | undefined
  const look = () => {
    const job = readVoiceJobs(input.projectId).find(({ id }) => id === input.jobId)
    if (job && job === last) return
    last = job
    sendBack({ type: 'JOB_CHANGED', job })
  }
  look()
  return subscribeVoiceJobs(input.projectId, look)
})

/**
 * One voice, from the filled form until it is made. Once the service has accepted it, `followVoiceJobs`
 * asks how far it is, and only what the list of jobs says of it ends it.
 */
export const voiceMachine = setup({
  types: {
    context: {} as VoiceContext,
    input: {} as VoiceInput,
    events: {} as VoiceEvent,
    tags: {} as 'busy' | 'sending' | 'failed',
  },
  actors: {
    uploadReference: fromPromise(({ input }: { input: string }) => uploadReference(input)),
    submit: fromPromise(submit),
    followJob,
  },
  guards: {
    needsUpload: ({ context }) =>
      context.pendingForm !== null && originOf(context.pendingForm) === 'upload',
  },
  actions: {
    trackStart: ({ context: { pendingForm: form } }) =>
      form &&
      trackFlowStart('voice', {
        kind: form.kind,
        source: originOf(form),
        chars: form.text.length,
      }),
    trackEnd: ({ context }) =>
      trackFlowEnd('voice', 'completed', { chars: context.pendingForm?.text.length }),
    trackFailure({ context: { problem, jobId, pendingForm } }) {
      const reason = problem ?? 'voice.errors.generationFailed'
      const has_job = jobId !== null
      const props = { error_key: reason, has_job, mode: pendingForm?.kind ?? 'none' }
      reportError('voice_generation_failed', reason, props)
      trackFlowEnd('voice', 'failed', { reason, hasJob: has_job })
    },
  },
  delays: { fiveAnswers: 5 * ASK_EVERY_MS },
}).createMachine({
  id: 'voice',
  context: ({ input }) => ({ ...input, ...NOTHING }),
  initial: 'resting',
  states: {
    resting: {
      on: {
        SUBMIT: {
          target: 'sending',
          actions: assign(({ event }) => ({ ...NOTHING, pendingForm: event.form })),
        },
        RESET: { target: '.idle', actions: assign(NOTHING) },
      },
      initial: 'idle',
      states: {
        idle: {},
        done: { entry: 'trackEnd' },
        failed: { entry: 'trackFailure', tags: 'failed' },
      },
    },
    sending: {
      tags: ['busy', 'sending'],
      entry: 'trackStart',
      initial: 'choosing',
      states: {
        choosing: { always: [{ guard: 'needsUpload', target: 'uploadingRef' }, 'submitting'] },
        uploadingRef: {
          invoke: {
            src: 'uploadReference',
            input: ({ context: { pendingForm } }) =>
              pendingForm?.kind === 'clone' ? pendingForm.refAudioPath : '',
            onDone: {
              target: 'submitting',
              actions: assign(({ event }) => ({ refAudioKey: event.output })),
            },
            onError: {
              target: '#voice.resting.failed',
              actions: assign(({ event }) => ({ problem: problemIn(event.error) })),
            },
          },
        },
        submitting: {
          invoke: {
            src: 'submit',
            input: ({ context }) => context,
            onDone: {
              target: '#voice.polling',
              actions: assign(({ event }) => ({ jobId: event.output })),
            },
            onError: {
              target: '#voice.resting.failed',
              actions: assign(({ event }) => ({ problem: problemIn(event.error) })),
            },
          },
        },
      },
    },
    polling: {
      invoke: { src: 'followJob', input: ({ context }) => context },
      on: {
        JOB_CHANGED: [
          { guard: ({ event }) => !event.job, target: 'resting.idle', actions: assign(NOTHING) },
          { guard: ({ event }) => event.job?.status === 'completed', target: 'resting.done' },
          { guard: ({ event }) => event.job?.status === 'failed', target: 'resting.failed' },
          { target: '.heard' },
        ],
      },
      initial: 'heard',
      states: {
        heard: { tags: 'busy', after: { fiveAnswers: 'silent' } },
        /** The voice is still being made, and arrives when the service answers again. */
        silent: { tags: 'failed' },
      },
    },
  },
})
