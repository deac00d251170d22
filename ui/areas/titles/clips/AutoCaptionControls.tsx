/*
 * Offers the subtitle download as long as speech can't be recognised yet, and after that a button
 * that captions the videos. Progress and summary come from the shared title state, which the
 * captioning run updates, so they don't depend on this component staying mounted.
 */
import { Captions } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { useKnowsWords } from '../../../media/knowsWords'
import { SubtitlesOffer } from '../../../media/SubtitlesOffer'
import { useLaterWork } from '../../../project/work'
import { titleWork, useTitleCardStore } from '../work/titleWork'
import { hasCaptions, isCaptionEligible } from './clipBatch'

/** Has what is said in all videos written down, and tells how that went. */
export function AutoCaptionControls() {
  const { t } = useTranslation()
  // A download can outlast the opening of the project it began in, so the work is fetched when the
  // download is ready; `actions` from this render could belong to a closed one.
  const laterWork = useLaterWork(titleWork)
  const { state, actions } = useTitleCardStore()
  const { videos, rendering, captionProgress, captionSummary } = state
  const knowsWords = useKnowsWords()
  // Counts what a run would take up. Of five videos, two with captions and one in which nothing
  // was heard, two remain.
  const count = videos.filter(isCaptionEligible).length
  const areAllDone = videos.every(hasCaptions)
  // Not known yet; drawing nothing avoids a brief offer of a download that may not be needed.
  if (knowsWords === undefined) return null
  if (!knowsWords) {
    return <SubtitlesOffer onReady={() => laterWork()?.actions.handleAutoCaption()} />
  }
  return (
    <div className="grid gap-2">
      <Button
        variant="outline"
        aria-disabled={count === 0 || captionProgress !== null || rendering}
        onClick={actions.handleAutoCaption}
      >
        {captionProgress ? <Spinner /> : <Captions />}
        {captionProgress
          ? t('titleWorkflow.subtitles.running', captionProgress)
          : areAllDone
            ? t('titleWorkflow.subtitles.allDone')
            : t('titleWorkflow.subtitles.autoAction', { count })}
      </Button>
      {captionSummary && (
        <p className="text-muted-foreground text-xs">
          {t('titleWorkflow.subtitles.summary', { ...captionSummary })}{' '}
          {captionSummary.empty > 0 &&
            t('titleWorkflow.subtitles.summaryEmpty', { count: captionSummary.empty })}{' '}
          {captionSummary.unclear > 0 &&
            t('titleWorkflow.subtitles.summaryUnclear', { count: captionSummary.unclear })}{' '}
          {captionSummary.failed > 0 && (
            <span className="text-destructive-foreground">
              {t('titleWorkflow.subtitles.summaryFailed', { count: captionSummary.failed })}
            </span>
          )}
        </p>
      )}
    </div>
  )
}
