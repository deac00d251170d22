/*
 * Shows the state of a batch: a problem if there is one, then either the progress or the buttons
 * to go on, and the finished videos. Whether the batch is busy decides between progress and
 * buttons. Going back calls the parent at once, while a new batch first opens a dialog, which is
 * given the callback for creating. The videos come from the workflow context, not from the batch
 * actor.
 */
import { ArrowLeft, FolderOpen } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectFile } from '../../../../common/projects'
import { FileName } from '../../../kit/content/FileName'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { Card, CardHeader, CardPanel, CardTitle } from '../../../kit/controls/Card'
import { IconAction } from '../../../kit/controls/IconAction'
import { formatMegabytes } from '../../../kit/format'
import { MediaPreviewDialog } from '../../../media/MediaPreviewDialog'
import { ThumbnailPlayButton } from '../../../media/ThumbnailPlayButton'
import { useReveal } from '../../../media/useReveal'
import { BatchProblem } from '../workflow/BatchProblem'
import { BatchWorking } from '../workflow/BatchWorking'
import { isBusy, useBatch, useVideoWorkflow } from '../workflow/videoWorkflow'
import { BatchCompleteDialog } from './BatchCompleteDialog'

interface ProcessingViewProps {
  onBack(): void
  onCreate(): void
}

/** How the batch goes, and what it has made. */
export function ProcessingView({ onBack, onCreate }: ProcessingViewProps) {
  const { t } = useTranslation()
  const busy = useBatch(isBusy)
  // Shown apart from the busy check, since a batch that completed can carry an error as well, for
  // example when 1 of 2 videos failed.
  const error = useBatch(({ context }) => context.batchError)
  // The list of videos appears only when the batch is no longer busy and lacksLast is false; until
  // then the card is left out as a whole.
  const { made } = useVideoWorkflow()
  const [isAsking, setAsking] = useState(false)
  return (
    <div className="grid grid-cols-1 gap-4">
      {error && <BatchProblem error={error} />}
      {busy ? (
        <Card className="p-8">
          <BatchWorking />
        </Card>
      ) : (
        <div className="flex flex-wrap justify-center gap-2">
          <Button variant="outline" onClick={onBack}>
            <ArrowLeft />
            {t('processing.backToList')}
          </Button>
          <Button onClick={() => setAsking(true)}>{t('processing.newBatch')}</Button>
        </div>
      )}
      {!busy && made && !made.lacksLast && <Outputs outputs={made.latest} />}
      <BatchCompleteDialog open={isAsking} onOpenChange={setAsking} onCreate={onCreate} />
    </div>
  )
}

function Outputs({ outputs }: { outputs: ProjectFile[] }) {
  const { t } = useTranslation()
  const reveal = useReveal()
  // The file doubles as the open state of the one dialog that the rows share: a row's play button
  // sets it, and null closes it.
  const [previewed, setPreviewed] = useState<ProjectFile | null>(null)
  return (
    <Card>
      <CardHeader>
        <CardTitle>
          <h2>{t('output.title', { count: outputs.length })}</h2>
        </CardTitle>
      </CardHeader>
      <CardPanel>
        <ul className="grid grid-cols-1 gap-1">
          {outputs.map((output) => (
            <li key={output.path} className="flex items-center gap-3">
              <ThumbnailPlayButton path={output.path} onPlay={() => setPreviewed(output)} />
              <FileName className="grow text-sm">{output.name}</FileName>
              <Badge variant="secondary">{formatMegabytes(output.size)}</Badge>
              <IconAction
                label={t('output.reveal')}
                name={output.name}
                onClick={() => reveal(output.path)}
              >
                <FolderOpen />
              </IconAction>
            </li>
          ))}
        </ul>
      </CardPanel>
      <MediaPreviewDialog file={previewed} onClose={() => setPreviewed(null)} />
    </Card>
  )
}
