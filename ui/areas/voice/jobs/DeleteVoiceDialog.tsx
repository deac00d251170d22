/*
 * Asks before a voice is deleted and says what will be lost with it. The owner opens the dialog by
 * passing a job and closes it by passing null; the buttons only report back.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { voiceJobLabel } from '../form/voiceTexts'
import { isUnfinished, type VoiceJob } from '../work/voiceJob'

interface DeleteVoiceDialogProps {
  /** Null while there is nothing to delete. */
  job: VoiceJob | null
  /** No credits were taken for it. */
  isFree?: boolean
  onConfirm(): void
  onCancel(): void
}

export function DeleteVoiceDialog({ job, isFree, onConfirm, onCancel }: DeleteVoiceDialogProps) {
  const { t } = useTranslation()
  // Stays while the dialog fades out.
  const [shown, setShown] = useState(job)
  // Setting state during render makes React render again at once with the new job. The comparison
  // with shown ends that loop, and null is skipped so that the last job keeps its texts.
  if (job !== null && job !== shown) setShown(job)
  if (!shown) return null
  return (
    <Confirmation
      open={job !== null}
      onOpenChange={onCancel}
      title={t(shown.localPath ? 'explorer.delete.title' : 'voice.jobs.deleteTitle')}
      description={t(lossKey(shown), { context: isFree ? 'free' : undefined })}
      subject={voiceJobLabel(shown, t)}
      cancel={t('explorer.delete.cancel')}
    >
      <Button variant="destructive" onClick={onConfirm}>
        {t('explorer.delete.confirm')}
      </Button>
    </Confirmation>
  )
}

/**
 * A file on disk decides first, whatever the status. Only without one does it matter whether the
 * voice may still come.
 */
function lossKey(job: VoiceJob) {
  if (job.localPath) return 'explorer.delete.message'
  return isUnfinished(job) ? 'voice.jobs.deleteUnfinished' : 'voice.jobs.deleteWithoutFile'
}
