/*
 * Turns a picked audio or video file into the clip and text that a voice is cloned from. Picking a
 * file or changing the language starts prepare, which empties the form's clip, has a new one made,
 * probes it and then fills the form. Progress lives in the pickedRecording atom that the caller
 * passes in, so a run can go on writing there after the screen has gone. Each run has its own id,
 * and one whose id is no longer in the atom leaves the form alone.
 */
import { useQuery } from '@tanstack/react-query'
import { type Atom, useAtom } from '@xstate/store-react'
import { type Dispatch, type SetStateAction, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { z } from 'zod'
import type { SttLanguage } from '../../../../common/speech'
import { LONGEST_REF_TEXT } from '../../../../common/voice'
import { invokeDialogOpen, invokeSttKnowsWords } from '../../../client/ipcClient'
import { describeError, inBackground, logError } from '../../../client/logging'
import { storedLanguage } from '../../../i18n/i18n'
import { recall, remember } from '../../../kit/remember'
import { trashOwnClip } from '../work/recording/ownFiles'
import { prepareReferenceFile, probeReferenceClip } from '../work/recording/prepareReferenceFile'
import {
  type PickedRecording,
  REF_AUDIO_EXTENSIONS,
  type RefClipState,
} from '../work/recording/referenceClip'
import type { VoiceSource } from '../work/voiceSource'

const LANGUAGE_KEY = 'quorvane:voice-ref-language'

const readRefLanguage = () => recall(LANGUAGE_KEY, z.enum(['vi', 'en']).catch(storedLanguage))

type Filled = PickedRecording['filledIn']

interface ReferenceForm {
  projectDir: string
  pickedRecording: Atom<PickedRecording | null>
  setCloneSource: Dispatch<SetStateAction<VoiceSource>>
  setLocalError(text: string | null): void
  setUploadConfirmed(confirmed: boolean): void
}

/** Makes the clip that a voice is cloned from. What is picked last counts, also while another is made. */
export function useReferenceClip(form: ReferenceForm) {
  const { projectDir, pickedRecording, setCloneSource, setLocalError, setUploadConfirmed } = form
  const { t } = useTranslation()
  const [language, setLanguage] = useState(readRefLanguage)
  const picked = useAtom(pickedRecording)
  const { data: knowsWords = true, refetch: askAgain } = useQuery({
    queryKey: ['knowsWords', language],
    queryFn: () => invokeSttKnowsWords(language),
  })

  async function prepare(path: string, language: SttLanguage) {
    setLocalError(null)
    setUploadConfirmed(false)
    setCloneSource((source) => ({ ...source, refAudioPath: '' })) // the clip before it counts no longer
    const id = crypto.randomUUID()
    // Ties later changes to this run: once another pick or clearProbe has replaced the atom's
    // value, they leave it as it is.
    const change = (changes: Partial<PickedRecording>) =>
      pickedRecording.set((latest) => (latest?.id === id ? { ...latest, ...changes } : latest))
    // filledIn is carried over from the run before, since fillIn needs to know which clip and text
    // it replaces, even when runs in between never finished.
    pickedRecording.set((last) => ({
      ...{ id, path, language, modelShare: 1, probe: { status: 'probing', path } },
      filledIn: last?.filledIn ?? { path: '', text: '' },
    }))

    const clip = await prepareReferenceFile(path, projectDir, {
      language,
      onModelProgress: (modelShare) => change({ modelShare }),
    })
    askAgain() // the model may have come meanwhile
    if (clip.status === 'error') {
      return change({ probe: { status: 'error', error: { path, messageKey: clip.messageKey } } })
    }
    const probe = await probeReferenceClip(clip.path)
    // Read before change overwrites filledIn, because fillIn compares the form with what was
    // filled in last.
    const latest = pickedRecording.get()
    if (latest?.id !== id) return
    const filledIn = { path: clip.path, text: (clip.text ?? '').slice(0, LONGEST_REF_TEXT) }
    change({ probe, filledIn })
    fillIn(filledIn, latest.filledIn)
  }

  function fillIn({ path, text }: Filled, last: Filled) {
    setCloneSource((source) => {
      const isTyped = source.refText.trim() !== '' && source.refText !== last.text
      return { ...source, refAudioPath: path, refText: isTyped ? source.refText : text }
    })
    // The clip that was replaced is of no more use here; equal paths would mean that it is the new
    // clip, which must stay.
    if (last.path !== path) trashOwnClip(last.path)
  }

  async function pickAudio(path?: string) {
    const picked = path ?? (await askForFile(t('voice.clone.pickRefAudio')))
    if (picked) await prepare(picked, language)
  }

  const isPreparing = picked?.probe.status === 'probing'
  const refClip: RefClipState = {
    language,
    onLanguageChange(next) {
      if (next === language) return
      remember(LANGUAGE_KEY, next)
      setLanguage(next)
      // next is passed on directly, as language keeps its old value until the next render.
      if (picked) inBackground(prepare(picked.path, next))
    },
    analyzing: isPreparing,
    modelProgress: isPreparing && picked.modelShare < 1 ? picked.modelShare : null,
    knowsWords,
  }
  return {
    probe: picked?.probe ?? null,
    refClip,
    pickAudio,
    clearProbe: () => pickedRecording.set(null),
  }
}

async function askForFile(title: string) {
  const filters = [{ name: 'Audio / Video', extensions: [...REF_AUDIO_EXTENSIONS] }]
  try {
    const picked = await invokeDialogOpen({ title, filters })
    return typeof picked === 'string' ? picked : null
  } catch (error) {
    logError(`[voice] the open dialog failed: ${describeError(error)}`)
    return null
  }
}
