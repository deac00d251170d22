/*
 * Joins the settings, the state machine and the job list of a project's voice work into the one
 * object that the voice form renders from. Edits go into the `settings` atom, `handleSubmit` turns
 * its content into a form and sends that to `voiceRef`, and the machine's state together with the
 * job whose id it holds yields progress, errors and the result. The settings belong to the work
 * and outlast the screen, while the form's own error is local React state and goes with it.
 */
import { useSelector } from '@xstate/react'
import { useAtom } from '@xstate/store-react'
import { type SetStateAction, useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { waitFor } from 'xstate'
import { VOICES_DIR } from '../../../../common/projects'
import { invokeFsExists, joinHostPath } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { useWork } from '../../../project/work'
import { isVoiceSourceReady, submitFormOf } from '../work/submitForm'
import { useVoiceCredits } from '../work/useVoiceCredits'
import {
  deleteVoiceJob,
  isActiveVoiceJob,
  isOwnVoiceJob,
  useVoiceJobs,
  type VoiceJob,
} from '../work/voiceJobs'
import { type VoiceSettings, voiceSettings } from '../work/voiceSettings'
import { DEFAULT_VOICE_SOURCE, type VoiceGenMode, type VoiceSource } from '../work/voiceSource'
import { voiceWork } from '../work/voiceWork'
import { useKeepVoice } from './useKeepVoice'
import { type UploadedClip, useUserVoices } from './useUserVoices'
import { voiceErrorText, voicePhaseLabel } from './voiceTexts'

/** All that the screens show and do to have one voice made. The project goes on with it without them. */
export function useVoiceFlow() {
  const { t } = useTranslation()
  const { project, voiceRef, settings, pickedRecording } = useWork(voiceWork)
  const { mode, cloneSource, design, text, speed } = useAtom(settings)
  const state = useSelector(voiceRef, (snapshot) => snapshot)
  const jobs = useVoiceJobs(project.id)
  const credits = useVoiceCredits(project.id)
  const [localError, setLocalError] = useState<string | null>(null)

  // Merges into the latest value instead of the rendered one, so two changes made before the next
  // render both stay.
  const set = (change: Partial<VoiceSettings>) => settings.set((last) => ({ ...last, ...change }))
  // Takes a new source or a function of the latest one, as a React setter does.
  const setCloneSource = (change: SetStateAction<VoiceSource>) =>
    settings.set((last) => ({
      ...last,
      cloneSource: typeof change === 'function' ? change(last.cloneSource) : change,
    }))

  const isDone = state.matches({ resting: 'done' })
  const userVoices = useUserVoices({
    ...{ projectDir: project.dir, pickedRecording, setCloneSource, setLocalError },
  })
  const { sourceType } = cloneSource
  // An effect event calls the `clearProbe` of the latest render without being a dependency, so the
  // effect below runs on a change of source type and not on each render.
  const clearProbe = useEffectEvent(userVoices.clearProbe)
  useEffect(() => {
    if (sourceType !== 'upload') clearProbe()
  }, [sourceType])
  const job = jobs.find(({ id }) => id === state.context.jobId)
  // Needs both the machine to be done and its job to be in the list, so deleting that job also
  // takes the result away.
  const resultJob = (isDone && job) || null
  const keepVoice = useKeepVoice({
    ...{ job: resultJob, design, saveVoiceFromFile: userVoices.saveVoiceFromFile },
    onKept: () => set({ mode: 'clone' }),
  })

  const isBusy = state.hasTag('busy')
  // Goes by the whole list and not by the machine, so a job that this form does not follow holds
  // up a new one too.
  const hasPending = jobs.some((job) => isActiveVoiceJob(job) && isOwnVoiceJob(job))
  const balance = credits?.balance ?? null
  const sourceReady = isVoiceSourceReady(settings.get(), userVoices)
  // One credit pays for one character: with a balance of 8, a text of 8 passes and one of 9 does
  // not. An unknown balance does not stop the user.
  const isPaidFor = balance === null || text.length <= balance

  /** Tells whether the text was sent off. */
  async function handleSubmit(): Promise<boolean> {
    // The form is built before the wait below, so edits made during the file check do not change
    // what is sent.
    const form = submitFormOf(settings.get())
    const audioPath = form.kind === 'clone' ? form.refAudioPath : ''
    // A check that itself fails counts as "the file exists", so that a chosen recording is dropped
    // only when it is known to be gone.
    if (audioPath && !(await invokeFsExists(audioPath).catch(() => true))) {
      setCloneSource({ ...DEFAULT_VOICE_SOURCE, sourceType: 'user' })
      setLocalError(t('voice.errors.audioFileMissing'))
      return false
    }
    setLocalError(null)
    const isNew = cloneSource.sourceType === 'upload' && audioPath !== ''
    voiceRef.send({ type: 'SUBMIT', form })
    // Has to follow the `send`. `waitFor` looks at the current state first, and before the submit
    // that is not `sending`, so it would end at once with the job id of an earlier voice.
    if (isNew) inBackground(keepWhenAccepted({ audioPath, refText: cloneSource.refText.trim() }))
    return true
  }

  /** The user may leave the screen, and the project, before the voice is made. */
  async function keepWhenAccepted(clip: UploadedClip) {
    const { context } = await waitFor(voiceRef, (latest) => !latest.hasTag('sending'))
    // Without a job id the request was not accepted, and the recording is not kept.
    if (context.jobId !== null) await userVoices.saveUploadedVoice(clip)
  }

  return {
    ...userVoices,
    mode,
    genMode: genModeOf(mode, cloneSource),
    cloneSource,
    setCloneSource,
    designSource: design,
    setDesignSource: (design: VoiceSettings['design']) => set({ design }),
    content: { text, speed },
    handleTextChange: (text: string) => set({ text }),
    handleSpeedChange: (speed: number) => set({ speed }),

    isBusy,
    /** Another voice is being made. */
    hasPending,
    /** How many characters may still be read; null while nobody knows. */
    balance,
    /** What the service makes in place of real voices. */
    standIn: credits?.standIn,
    sourceReady,
    canGenerate: sourceReady && text.trim() !== '' && isPaidFor && !isBusy && !hasPending,
    handleSubmit,

    isDone,
    isFailed: state.hasTag('failed'),
    phaseLabel: voicePhaseLabel(state, job, t),
    failedErrorText: voiceErrorText(state, job, t),
    /** What went wrong with the form itself. */
    localError,
    resultJob,
    keepVoice,

    jobs,
    deleteJob: (job: VoiceJob) => deleteVoiceJob(project.id, job),
    voiceOutputDir: joinHostPath(project.dir, VOICES_DIR),

    /** A voice that was chosen for cloning is chosen no longer. */
    handleGenModeChange(genMode: VoiceGenMode) {
      setLocalError(null)
      // Designing leaves the clone source as it was; the other two modes put the default in its
      // place.
      if (genMode === 'design') return set({ mode: 'design' })
      const sourceType = genMode === 'mine' ? 'user' : 'template'
      set({ mode: 'clone', cloneSource: { ...DEFAULT_VOICE_SOURCE, sourceType } })
    },

    resetForm() {
      // Parsing null gives each setting its default, so text, speed and both kinds of voice source
      // start over.
      settings.set(voiceSettings.parse(null))
      setLocalError(null)
      voiceRef.send({ type: 'RESET' })
    },
  }
}

/**
 * An uploaded recording counts as 'mine' just like a kept voice, so both source types show the
 * same tab.
 */
function genModeOf(mode: VoiceSettings['mode'], { sourceType }: VoiceSource): VoiceGenMode {
  if (mode === 'design') return 'design'
  return sourceType === 'template' ? 'template' : 'mine'
}
