import { useMutation, useQuery } from '@tanstack/react-query'
import { type Dispatch, type SetStateAction, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { z } from 'zod'
import type { SttLanguage } from '../../../../common/speech'
import { LONGEST_REF_TEXT } from '../../../../common/voice'
import { invokeDialogOpen, invokeSttKnowsWords } from '../../../client/ipcClient'
import { describeError, logError } from '../../../client/logging'
import { storedLanguage } from '../../../i18n/i18n'
import { recall, remember } from '../../../kit/remember'
import { trashOwnClip } from './ownFiles'
import { prepareReferenceFile, probeReferenceClip } from './prepareReferenceFile'
import { REF_AUDIO_EXTENSIONS, type RefClipState, type ReferenceProbe } from './referenceClip'
import type { VoiceSource } from './voiceSource'

const LANGUAGE_KEY = 'quorvane:voice-ref-language'

const readRefLanguage = () => recall(LANGUAGE_KEY, z.enum(['vi', 'en']).catch(storedLanguage))

interface PickedFile {
  path: string
  language: SttLanguage
}

/** It counts also when its clip is ready only after the user has gone to another screen. */
let latest: PickedFile | null = null

interface ReferenceForm {
  projectDir: string
  cloneSource: VoiceSource
  setCloneSource: Dispatch<SetStateAction<VoiceSource>>
  setLocalError(text: string | null): void
  setUploadConfirmed(confirmed: boolean): void
}

/** Makes the clip that a voice is cloned from. What is picked last counts, also while another is made. */
export function useReferenceClip(form: ReferenceForm) {
  const { projectDir, cloneSource, setCloneSource, setLocalError, setUploadConfirmed } = form
  const clipPath = cloneSource.sourceType === 'upload' ? cloneSource.refAudioPath : ''
  const { t } = useTranslation()
  const [language, setLanguage] = useState(readRefLanguage)
  const [download, setDownload] = useState<{ pick: PickedFile; share: number } | null>(null)
  /** What is in the form by itself: where it still is, the next clip may replace it. */
  const filledIn = useRef({ path: clipPath, text: cloneSource.refText })

  const preparing = useMutation({
    async mutationFn(pick: PickedFile) {
      const prepared = await prepareReferenceFile(pick.path, projectDir, {
        language: pick.language,
        onModelProgress: (share) => setDownload({ pick, share }),
      })
      if (prepared.status === 'error') {
        const error = { path: pick.path, messageKey: prepared.messageKey }
        return { clip: null, probe: { status: 'error', error } satisfies ReferenceProbe }
      }
      return { clip: prepared, probe: await probeReferenceClip(prepared.path) }
    },
    onSuccess({ clip }, pick) {
      askAgain() // the model may have come meanwhile
      if (clip && pick === latest) fillIn(clip.path, (clip.text ?? '').slice(0, LONGEST_REF_TEXT))
    },
  })
  const { isPending, variables: lastPick } = preparing
  /** Of a clip that was made before the user went to another screen. */
  const { data: earlierProbe = null } = useQuery({
    queryKey: ['referenceClip', clipPath],
    queryFn: () => probeReferenceClip(clipPath),
    enabled: clipPath !== '' && preparing.isIdle,
  })
  const { data: knowsWords = true, refetch: askAgain } = useQuery({
    queryKey: ['knowsWords', language],
    queryFn: () => invokeSttKnowsWords(language),
  })

  function prepare(pick: PickedFile) {
    setLocalError(null)
    setUploadConfirmed(false)
    setCloneSource((source) => ({ ...source, refAudioPath: '' })) // the clip before it counts no longer
    latest = pick
    preparing.mutate(pick)
  }

  function fillIn(path: string, text: string) {
    const last = filledIn.current
    filledIn.current = { path, text }
    setCloneSource((source) => {
      const isTyped = source.refText.trim() !== '' && source.refText !== last.text
      return { ...source, refAudioPath: path, refText: isTyped ? source.refText : text }
    })
    if (last.path !== path) trashOwnClip(last.path)
  }

  async function pickAudio(path?: string) {
    const picked = path ?? (await askForFile(t('voice.clone.pickRefAudio')))
    if (picked) prepare({ path: picked, language })
  }

  const modelShare = download?.pick === lastPick ? (download?.share ?? 1) : 1
  const refClip: RefClipState = {
    language,
    onLanguageChange(next) {
      if (next === language) return
      remember(LANGUAGE_KEY, next)
      setLanguage(next)
      if (lastPick) prepare({ ...lastPick, language: next })
    },
    analyzing: isPending,
    modelProgress: isPending && modelShare < 1 ? modelShare : null,
    knowsWords,
  }
  const probe: ReferenceProbe | null = isPending
    ? { status: 'probing', path: lastPick?.path ?? '' }
    : (preparing.data?.probe ?? earlierProbe)
  return {
    probe,
    refClip,
    pickAudio,
    clearProbe() {
      preparing.reset()
      latest = null
      filledIn.current = { path: '', text: '' }
    },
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
