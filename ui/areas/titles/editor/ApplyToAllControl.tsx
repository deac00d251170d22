import { Check, Copy } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { isVideoDesigned } from '../titleBatch'
import { useTitleCardStore } from '../titleWork'

/** Lets all videos say what the selected one says, once it says something. */
export function ApplyToAllControl() {
  const { t } = useTranslation()
  const { state, actions } = useTitleCardStore()
  const { videos, selectedVideo, sharedConfig } = state
  const count = videos.length
  if (count < 2 || !selectedVideo || !isVideoDesigned(sharedConfig, selectedVideo)) return null
  const own = JSON.stringify(selectedVideo.content)
  if (videos.every(({ content }) => JSON.stringify(content) === own)) {
    return (
      <span className="flex shrink-0 items-center gap-1.5 text-muted-foreground text-sm">
        <Check aria-hidden className="size-4 text-success-foreground" />
        {t('titleWorkflow.applyAll.done', { count })}
      </span>
    )
  }
  return (
    <Button variant="outline" size="sm" onClick={actions.handleApplyToAll}>
      <Copy />
      {t('titleWorkflow.applyAll.action', { count })}
    </Button>
  )
}
