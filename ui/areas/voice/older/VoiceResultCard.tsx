/*
 * Shows one finished voice job as a card whose middle part depends on how far its file has come. A
 * job with a local file gets buttons to play it and to find it on the disk, and a designed one can
 * also be kept. Without a file, a failed or expired download shows the job's status badge, and
 * otherwise a spinner runs. Keeping goes through a dialog, and the flow's shared state tells the
 * button when it is done.
 */
import { BookmarkCheck, BookmarkPlus, CircleCheck, FolderOpen, Sparkles } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Card } from '../../../kit/controls/Card'
import { Spinner } from '../../../kit/controls/Spinner'
import { AudioPlayButton } from '../../../media/AudioPlayButton'
import { useReveal } from '../../../media/useReveal'
import { SaveVoiceDialog } from '../form/SaveVoiceDialog'
import { VoiceJobStatusBadge } from '../jobs/VoiceJobStatusBadge'
import { useVoiceFlow } from '../work/voiceFlow'
import type { VoiceJob } from '../work/voiceJob'

/** The voice that was just made. */
export function VoiceResultCard({ job }: { job: VoiceJob }) {
  const { t } = useTranslation()
  const reveal = useReveal()
  // The file is tested before the two flags, so a job that has its file shows the buttons even if
  // a flag is still set. The job's status isn't read: with neither file nor flag the card says
  // that it is downloading.
  const { localPath, charCount, downloadFailed, downloadExpired } = job
  return (
    <Card className="gap-3 border-success/32 bg-success/4 p-4 text-sm">
      <h2 className="flex items-center gap-2 font-medium">
        <CircleCheck aria-hidden className="size-4 text-success" />
        {t('voice.result.title')}
      </h2>
      {localPath ? (
        <div className="flex flex-wrap items-center gap-2">
          <AudioPlayButton path={localPath} variant="outline" size="icon" />
          {job.kind === 'design' && <KeepVoice job={job} />}
          <Button variant="ghost" onClick={() => reveal(localPath)}>
            <FolderOpen />
            {t('voice.jobs.reveal')}
          </Button>
        </div>
      ) : downloadFailed || downloadExpired ? (
        <VoiceJobStatusBadge job={job} />
      ) : (
        <p className="flex items-center gap-2">
          <Spinner className="size-4" />
          {t('voice.result.downloading')}
        </p>
      )}
      <p className="flex items-center gap-2 text-muted-foreground">
        <Sparkles aria-hidden className="size-4" />
        {t('refactor.nextStep.useAudioTitle')}
      </p>
      <p className="text-muted-foreground text-xs tabular-nums">
        {t('voice.result.charsUsed', { num: charCount })}
      </p>
    </Card>
  )
}

/** Only a voice that was designed can be kept, to read other texts with it. */
function KeepVoice({ job }: { job: VoiceJob }) {
  const { t } = useTranslation()
  // One id is held for the whole flow, so when another job is kept, this button can be pressed
  // again.
  const { keptJobId } = useVoiceFlow().state
  // Belongs to this button alone and says whether the dialog is open, not whether the voice was
  // kept.
  const [isKeeping, setKeeping] = useState(false)
  const isKept = keptJobId === job.id
  return (
    <>
      <Button
        variant="ghost"
        disabled={isKept}
        title={t(isKept ? 'voice.saveVoice.keptHint' : 'voice.saveVoice.keepHint')}
        onClick={() => setKeeping(true)}
      >
        {isKept ? <BookmarkCheck /> : <BookmarkPlus />}
        {t(isKept ? 'voice.saveVoice.kept' : 'voice.saveVoice.keep')}
      </Button>
      <SaveVoiceDialog job={job} open={isKeeping} onClose={() => setKeeping(false)} />
    </>
  )
}
