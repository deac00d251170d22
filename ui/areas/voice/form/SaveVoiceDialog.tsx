/*
 * Asks for a name and keeps the voice of a job under it. The flow's action answers null or a
 * message key: null closes the dialog, a key is translated and shown inside it, so that the user
 * can try again.
 */
import { useMutation } from '@tanstack/react-query'
import type { TFunction } from 'i18next'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { DesignSource } from '../work/voiceDesign'
import { useVoiceFlow } from '../work/voiceFlow'
import type { VoiceJob } from '../work/voiceJob'
import { VoiceNameDialog } from './VoiceNameDialog'

interface SaveVoiceDialogProps {
  /** That of the voice. */
  job: VoiceJob
  open: boolean
  onClose(): void
}

/** Keeps a voice that was designed, to read other texts with it. */
export function SaveVoiceDialog({ job, open, onClose }: SaveVoiceDialogProps) {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const [typed, setTyped] = useState<string | null>(null)
  const { data, isPending, mutate, reset } = useMutation({
    mutationFn: (name: string) => actions.handleKeepVoice(job, name),
    onSuccess: (problem) => problem === null && onClose(),
  })
  return (
    <VoiceNameDialog
      open={open}
      title={t('voice.saveVoice.title')}
      description={t('voice.saveVoice.subtitle')}
      name={typed ?? usualName(state.settings.design, t)}
      confirm={t('voice.saveVoice.confirm')}
      saving={isPending}
      error={data && t(data)}
      onNameChange={setTyped}
      onConfirm={mutate}
      onClose={onClose}
      onClosed={() => {
        // Both are cleared after closing, so the next opening shows neither the old name nor the
        // old problem.
        setTyped(null)
        reset()
      }}
    />
  )
}

/**
 * 'Elderly (over 55)' loses its bracket, which gives 'Female · Elderly'. An empty gender or age is
 * dropped, and with neither the default name is used.
 */
function usualName({ gender, age }: DesignSource, t: TFunction) {
  const words = [
    gender && t(`voice.design.gender.options.${gender}`),
    age && t(`voice.design.age.options.${age}`).replace(/ *\([^()]*\)$/, ''),
  ]
  return words.filter(Boolean).join(' · ') || t('voice.clone.voiceDefaultName')
}
