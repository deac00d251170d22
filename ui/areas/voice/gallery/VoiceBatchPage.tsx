/*
 * Shows the batch workflow in each state it can be asked to display, with fixed data in place of a
 * running project. A `Scene` holds only what sets a state apart; `Workflow` fills in the rest,
 * builds the batch and its jobs from it, and puts both into `SampleVoices` around the real panels.
 * `VoiceBatchPage` renders the scenes one by one inside a sample app, with the route and the open
 * project that the panels are placed under.
 */
import { ReactFlowProvider } from '@xyflow/react'
import { Scenes } from '../../../gallery/Sample'
import { routesTo, SampleApp } from '../../../gallery/SampleApp'
import { LONG_NAME, projects } from '../../../gallery/sampleData'
import { NodeFrame } from '../../../kit/canvas/nodeParts'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { OpenProjectContext } from '../../../project/activeProject'
import { VoiceBatchFooter } from '../batch/VoiceBatchFooter'
import { VoiceBatchGeneratePanel } from '../batch/VoiceBatchGeneratePanel'
import { VoiceBatchIntroDialog } from '../batch/VoiceBatchIntroDialog'
import { VoiceBatchModeSwitch } from '../batch/VoiceBatchModeSwitch'
import { VoiceBatchNextPanel } from '../batch/VoiceBatchNextPanel'
import { VoiceBatchTextPanel } from '../batch/VoiceBatchTextPanel'
import { SpeedCard } from '../form/SpeedCard'
import type { VoiceBatchSummary } from '../work/voiceBatch'
import type { VoiceJob } from '../work/voiceJob'
import type { VoiceState } from '../work/voiceState'
import { SampleVoices, sampleBatch, sampleJob } from './SampleVoices'

/**
 * The usual script, with lengths of 37, 34, 29 and 22 characters. Figures in the scenes are worked
 * out from these, so a changed text means changing them too.
 */
const TEXTS = [
  'Chào cả nhà, hôm nay có deal cực hời.',
  'Dừng lại hai giây xem cái này nhé!',
  'Vải mềm, mặc cả ngày vẫn mát.',
  'Bấm vào giỏ hàng ngay!',
]

/**
 * Nothing here is computed from anything else: a scene's jobs, summary and batch are separate
 * values, and whoever edits one has to keep the others in step.
 */
interface Scene {
  texts?: string[]
  /** Of the texts, in their order. */
  jobs?: Partial<VoiceJob>[]
  /**
   * Laid over a summary of zeros.
   */
  summary?: Partial<VoiceBatchSummary>
  /**
   * Spread last in `Workflow`, so it can replace any part of the state, even the batch or the
   * jobs.
   */
  state?: Partial<VoiceState>
  batch?: Partial<VoiceState['batch']>
  /** The step that has the voices made is out of view. */
  isFurtherOn?: boolean
}

/**
 * A completed job with a local path has its file on disk; one without a path is shown as still
 * being saved.
 */
const saved = { status: 'completed', localPath: '/voices/voice_1.wav' } as const
/**
 * All four texts are still to be paid for. The credits come to 37 + 34 + 29 + 22 = 122, which is
 * why the scene with a balance of 100 is missing 22.
 */
const toPay = {
  pending: TEXTS.map((text, index) => ({ section: 'open', boxId: String(index), text }) as const),
  pendingBySection: { open: 2, body: 1, end: 1 },
  credits: TEXTS.join('').length,
}
/**
 * One file for each of the four boxes, split over the sections as `sampleBatch` splits them: two,
 * one and one.
 */
const ready = { open: ['/1.wav', '/2.wav'], body: ['/3.wav'], end: ['/4.wav'] }

/**
 * The keys become the names of the scenes. In 'Being made', two of four voices are done, which
 * costs 37 + 34 = 71, and only the first has its file, so one is being saved and one path is
 * ready. In 'Some went wrong', the second voice failed and its text is pending again, for 34
 * credits.
 */
const STATES: Record<string, Scene> = {
  Empty: { texts: ['', '', '', ''] },
  'No voice chosen': {
    texts: ['', '', '', ''],
    state: { sourceReady: false, sourceProblem: 'voiceBatch.needVoice' },
  },
  'Texts written': { summary: toPay, batch: { canSubmit: true } },
  'Without a limit': { summary: toPay, state: { balance: 1e9 }, batch: { canSubmit: true } },
  'Short of credits': { summary: toPay, state: { balance: 100 }, batch: { missing: 22 } },
  'A single voice is being made': { summary: toPay, state: { isBusy: true } },
  Sending: { summary: toPay, batch: { submitting: true } },
  'Not accepted': {
    summary: toPay,
    batch: { canSubmit: true, errorKey: 'voice.errors.submitFailed' },
  },
  'Being made': {
    jobs: [saved, { status: 'completed' }, { status: 'processing' }, { status: 'queued' }],
    summary: {
      started: 4,
      done: 2,
      running: 2,
      saving: 1,
      spent: 71,
      readyPaths: { open: ['/1.wav'], body: [], end: [] },
    },
  },
  'Being saved': {
    jobs: TEXTS.map(() => ({ status: 'completed' })),
    summary: { started: 4, done: 4, saving: 4, spent: 123 },
  },
  Done: {
    jobs: TEXTS.map(() => saved),
    summary: { started: 4, done: 4, spent: 123, readyPaths: ready },
  },
  'Some went wrong': {
    jobs: [
      saved,
      { status: 'failed' },
      { status: 'completed', downloadFailed: true },
      { status: 'completed', downloadExpired: true },
    ],
    summary: {
      started: 4,
      done: 3,
      failed: 1,
      saving: 1,
      saveFailed: 1,
      expired: 1,
      spent: 89,
      pending: toPay.pending.slice(1, 2),
      pendingBySection: { open: 1, body: 0, end: 0 },
      credits: 34,
      readyPaths: { open: ['/1.wav'], body: [], end: [] },
    },
    batch: { canSubmit: true },
  },
  'Long texts, 30 boxes': {
    texts: Array.from({ length: 30 }, () => `${LONG_NAME}. `.repeat(4)),
    summary: {
      pending: Array.from({ length: 30 }, () => ({ section: 'open', boxId: '', text: '' })),
      pendingBySection: { open: 2, body: 1, end: 27 },
      credits: 9000,
    },
    state: { balance: 123_456 },
    batch: { canSubmit: true, isFull: true },
  },
}

/**
 * Lists each state twice: 'Done' with the generating step in view, and 'Done ↓' with that step
 * scrolled away and the footer in its place. A state added above gets both by itself.
 */
const SCENES = {
  ...STATES,
  ...Object.fromEntries(
    Object.entries(STATES).map(([name, scene]) => [`${name} ↓`, { ...scene, isFurtherOn: true }]),
  ),
}

/**
 * Lays out the script panel beside the generating and next steps, or above the footer when the
 * scene is further on. The change handlers passed in do nothing, so the mode switch and the speed
 * stay as the scene sets them.
 */
function Workflow({ scene }: { scene: Scene }) {
  const { texts = TEXTS, summary, state } = scene
  const batch = sampleBatch(texts, summary, scene.batch)
  // The index serves as the job id, which is also the id `sampleBatch` gives to the box at that
  // position, so the first job belongs to the first box. A scene with fewer jobs than texts leaves
  // the later boxes without one.
  const jobs = (scene.jobs ?? []).map((job, index) =>
    sampleJob(`${index}`, { text: texts[index], ...job }),
  )
  // What a scene is taken to have unless it says otherwise: a voice that is chosen and 5000
  // credits. The form is locked while the batch is being sent.
  const shown = {
    sourceReady: true,
    sourceProblem: null,
    balance: 5000,
    isLocked: batch.submitting,
    batch,
    jobs,
  }
  return (
    <SampleVoices state={{ ...shown, ...state }}>
      <HeaderContent title="Voice batch">
        <div className="flex flex-wrap items-start gap-6 pt-9">
          <NodeFrame
            label="Script"
            className="w-[480px] [--room:436px]"
            actions={
              <>
                <VoiceBatchIntroDialog onTry={() => {}} />
                <VoiceBatchModeSwitch active onChange={() => {}} />
              </>
            }
          >
            <VoiceBatchTextPanel />
          </NodeFrame>
          {!scene.isFurtherOn && (
            <div className="grid gap-15">
              <NodeFrame label="Generate voice" className="w-[440px]">
                <SpeedCard speed={1} disabled={batch.submitting} onChange={() => {}}>
                  <VoiceBatchGeneratePanel />
                </SpeedCard>
              </NodeFrame>
              <VoiceBatchNextPanel />
            </div>
          )}
        </div>
        {scene.isFurtherOn && <VoiceBatchFooter />}
      </HeaderContent>
    </SampleVoices>
  )
}

/** Many voices at once, from the first script to the videos that they are for. */
export const VoiceBatchPage = () => (
  <Scenes scenes={SCENES}>
    {(scene) => (
      <SampleApp
        path="/projects/p1/batch"
        screens={routesTo(
          () => (
            <OpenProjectContext value={{ id: 'p1', dir: '/shop' }}>
              <ReactFlowProvider>
                <Workflow scene={scene} />
              </ReactFlowProvider>
            </OpenProjectContext>
          ),
          '/projects/$projectId/batch',
        )}
        user={null}
        projects={projects}
      />
    )}
  </Scenes>
)
