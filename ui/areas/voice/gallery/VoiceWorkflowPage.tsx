/*
 * Shows the voice workflow and its older screen in the same scenes, on top of a faked host and
 * service. Before a scene opens, openScene turns its description into saved drafts, a credit
 * balance, a model state and a list of jobs. These go into shared objects and stores, so each
 * opening has to replace what the scene before it left there. The two exported pages differ only
 * in the routes that they hand to SampleApp.
 */
import type { PublicModelState } from '../../../../common/publicModels'
import { areaRoutes } from '../../../app/routes'
import { queryClient } from '../../../client/queryClient'
import { answers, hostState, sendHostEvent, serviceState } from '../../../gallery/fakeHost'
import { fakeTasks } from '../../../gallery/fakeTasks'
import { olderScreen } from '../../../gallery/olderScreen'
import { Scenes } from '../../../gallery/Sample'
import { SampleApp } from '../../../gallery/SampleApp'
import { LONG_NAME, projects } from '../../../gallery/sampleData'
import { cancelPublicModel } from '../../../media/publicModels'
import { VoiceGeneratorPage as VoiceGenerator } from '../older/VoiceGeneratorPage'
import type { VoiceJob } from '../work/voiceJob'
import { addVoiceJobs, readVoiceJobs, removeVoiceJobs } from '../work/voiceJobs'
import { sampleJob } from './SampleVoices'

const PROJECT = 'p4'
const TEXT = 'Chị em ơi, chiếc váy hoa này mặc lên là xinh ngay, vải mát, không nhăn.'

interface Scene {
  /** What the user has filled in. */
  settings?: object
  batch?: object
  /**
   * Each entry only names what differs from the completed clone that sampleJob makes.
   */
  jobs?: Partial<VoiceJob>[]
  /**
   * Without it the scene gets 1e9, a balance that CreditBadge shows as "∞".
   */
  credits?: number
  /** That of the model for real voices. */
  model?: PublicModelState['status']
}

/**
 * The path contains the name of the sample project, so PROJECT must be the id of one of the
 * projects. Otherwise the path would contain "undefined".
 */
const voiceFile = `/home/lan/Videos/${projects.find(({ id }) => id === PROJECT)?.name}/voices/1.wav`
// Registered once for all scenes, so that the jobs built on "saved" point to a file that the fake
// host knows.
hostState.files.set(voiceFile, { url: '', size: 0 })

const filledIn = { mode: 'design', design: { gender: 'female' }, text: TEXT }
const saved = { localPath: voiceFile, text: TEXT, charCount: TEXT.length }
/**
 * The index in the id keeps two boxes with the same text apart, within one call.
 */
const boxes = (texts: string[]) => texts.map((text, index) => ({ id: `${text} ${index}`, text }))

const SCENES: Record<string, Scene> = {
  Empty: {},
  'Filled in': { settings: filledIn, credits: 5000 },
  'Short of credits': { settings: filledIn, credits: 12 },
  'Being made': {
    settings: filledIn,
    jobs: [
      { status: 'processing', text: TEXT },
      { ...saved, kind: 'design' },
    ],
  },
  'Real voices': { settings: filledIn, model: 'ready' },
  'A recording': {
    settings: { mode: 'clone', cloneSource: { sourceType: 'user' } },
    model: 'ready',
  },
  'Unusable voices': { settings: filledIn, model: 'unusable' },
  'Full disk': {
    settings: filledIn,
    jobs: [
      { text: TEXT, downloadFailed: true, downloadProblem: 'DISK_FULL' },
      { ...saved, kind: 'design' },
    ],
  },
  'Many voices': {
    settings: filledIn,
    batch: {
      mode: 'batch',
      boxes: { open: boxes([TEXT, 'Dừng lại hai giây!']), body: boxes([LONG_NAME]), end: [] },
    },
    jobs: Array.from({ length: 60 }, (_, index) => ({
      ...saved,
      section: index % 3 === 0 ? 'body' : undefined,
      text: index % 4 === 0 ? LONG_NAME : TEXT,
    })),
    credits: 5000,
  },
}

/**
 * The size of the whole download. The progress event reports 0.42 of it, which is 60,900,000
 * bytes.
 */
const BYTES = 145_000_000

/** A download that stays where it is until the user cancels it. */
const downloads = fakeTasks(() => 0)

/**
 * Copies the answers as they are when this module loads. Assigning this copy again for each scene
 * puts back the answers that another scene has replaced.
 */
const usual: typeof answers = {
  ...answers,
  'models:terms': () => 'You agree not to use the Model to deceive others.\n'.repeat(40),
  'models:fetch': ({ model, taskId }) => {
    // The timeout sends the progress event after this handler has returned, not during the call.
    setTimeout(() =>
      sendHostEvent('models:progress', { model, received: 0.42 * BYTES, total: BYTES }),
    )
    // Uses the caller's taskId, so that cancel_task with the same id finds this download.
    return downloads.inTask(taskId, () => undefined)
  },
  cancel_task: ({ taskId }) => downloads.cancel(taskId),
}

/**
 * The order matters: the old download and cached model state go first, then the new answers are
 * set, and the jobs are exchanged last.
 */
function openScene({ settings, batch, jobs = [], credits = 1e9, model = 'missing' }: Scene) {
  cancelPublicModel('voices')
  // Drops the cached answer, so that the next query asks "models:state" again and gets the status
  // of this scene.
  queryClient.removeQueries({ queryKey: ['publicModel'] })
  const drafts: Partial<Record<string, object>> = {
    'voice-settings': settings,
    'voice-batch': batch,
  }
  const now = new Date().toISOString()
  // The times come after the spread because sampleJob leaves them empty. Random ids keep jobs of
  // this opening distinct from those of the one before.
  const listed = jobs.map((job) => ({
    ...sampleJob(crypto.randomUUID(), job),
    createdAt: now,
    updatedAt: now,
  }))
  // Changes the imported object in place, since the fake host shares it. A draft that the scene
  // doesn't have is answered with the string "null": JSON.stringify(undefined) would give no
  // string at all.
  Object.assign(answers, usual, {
    'models:state': () => ({ status: model, bytes: model === 'missing' ? BYTES : 0 }),
    'draft:load': ({ name }: { name: string }) => JSON.stringify(drafts[name] ?? null),
  })
  Object.assign(serviceState, { voiceCredits: credits, voiceJobs: listed })
  // The set of ids is complete before the removal begins. Without this step, the jobs of the last
  // scene would stay in the list beside the new ones.
  removeVoiceJobs(PROJECT, new Set(readVoiceJobs(PROJECT).map(({ id }) => id)))
  addVoiceJobs(PROJECT, listed)
}

/**
 * Returns a component, so each page is made once at module level and keeps its identity between
 * renders.
 */
const scenesWith = (screens: typeof areaRoutes) => () => (
  <Scenes scenes={SCENES} prepare={openScene}>
    {() => (
      <SampleApp
        path={`/projects/${PROJECT}/voice-workflow`}
        screens={screens}
        user={null}
        projects={projects}
      />
    )}
  </Scenes>
)

/** The voice workflow, with a service that makes no voices. */
export const VoiceWorkflowPage = scenesWith(areaRoutes)

/** The same in the older screen. */
export const VoiceGeneratorPage = scenesWith(olderScreen('voice-workflow', VoiceGenerator))
