/*
 * Runs the dialog that names and stores a designed voice. Asking for it copies the current job
 * into asked, which opens the dialog with a suggested name; saving works from that copy, so a job
 * that arrives meanwhile changes nothing. A failure leaves the dialog open with its message, and
 * success records the job's id, closes the dialog and calls onKept.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { guessTextLanguage } from '../../../../common/speech'
import type { DesignSource } from '../work/voiceDesign'
import type { VoiceJob } from '../work/voiceJobs'
import type { useUserVoices } from './useUserVoices'

interface KeepVoiceInput {
  /** The voice that was just made. */
  job: VoiceJob | null
  design: DesignSource
  saveVoiceFromFile: ReturnType<typeof useUserVoices>['saveVoiceFromFile']
  onKept(): void
}

/** Keeps a designed voice, so that it can read other texts: asks for its name, and saves it. */
export function useKeepVoice({ job, design, saveVoiceFromFile, onKept }: KeepVoiceInput) {
  const { t } = useTranslation()
  /** What the user is asked about. */
  const [asked, setAsked] = useState<VoiceJob | null>(null)
  const [name, setName] = useState('')
  const [saving, setSaving] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const [keptJobId, setKeptJobId] = useState<string | null>(null)

  function usualName() {
    const { gender, age } = design
    const words = [
      gender && t(`voice.design.gender.options.${gender}`),
      age && t(`voice.design.age.options.${age}`).replace(/ *\([^()]*\)$/, ''),
    ]
    // A design with both set gives two words joined by a dot, without the bracketed end of the age
    // label; with neither, the default name is used.
    return words.filter(Boolean).join(' · ') || t('voice.clone.voiceDefaultName')
  }

  return {
    open: asked !== null,
    name,
    handleNameChange: setName,
    saving,
    error,
    /** Of the last voice that was kept. */
    keptJobId,

    handleRequestKeep() {
      setAsked(job)
      setName(usualName())
      setError(null)
    },

    handleCancel: () => setAsked(null),

    async handleSave() {
      if (!asked?.localPath) return
      setSaving(true)
      setError(null)
      const language = guessTextLanguage(asked.text ?? '')
      // With refText empty, the voice is kept with what is heard in the file, as the tests of
      // useUserVoices expect.
      const voice = { sourcePath: asked.localPath, name: name.trim(), refText: '', language }
      const result = await saveVoiceFromFile(voice)
      setSaving(false)
      if (result.status === 'error') return setError(t(result.messageKey))
      setKeptJobId(asked.id)
      setAsked(null)
      onKept()
    },
  }
}
