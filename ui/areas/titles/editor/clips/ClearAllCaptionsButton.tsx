/*
 * Offers a button that takes the captions from all videos, but only once the user has confirmed it
 * in a dialog. The first button merely opens the dialog through local state; the one inside closes
 * it and hands the clearing to the store.
 */
import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../../kit/controls/Button'
import { Confirmation } from '../../../../kit/overlays/Confirmation'
import { captionsOf } from '../../clips/clipBatch'
import { useTitleCardStore } from '../../work/titleWork'

/** Takes the captions from all videos at once; nothing where there are none. */
export function ClearAllCaptionsButton() {
  const { t } = useTranslation()
  const { state, actions } = useTitleCardStore()
  const [isAsking, setAsking] = useState(false)
  // Counts videos, not captions: of three videos, two with captions give 2, whatever the number of
  // captions in them.
  const count = state.videos.filter((video) => captionsOf(video).length > 0).length
  // Stays below the hooks, which React needs in the same order on each render.
  if (count === 0) return null
  return (
    <>
      <Button
        variant="outline"
        disabled={state.captionProgress !== null || state.rendering}
        onClick={() => setAsking(true)}
      >
        <Trash2 />
        {t('titleWorkflow.subtitles.clearAll', { count })}
      </Button>
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={t('titleWorkflow.subtitles.clearAllTitle', { count })}
        description={t('titleWorkflow.subtitles.clearAllDesc')}
        cancel={t('workflow.clearCancel')}
      >
        <Button
          variant="destructive"
          onClick={() => {
            setAsking(false)
            actions.handleClearCaptions('all')
          }}
        >
          {t('titleWorkflow.subtitles.clearAllConfirm')}
        </Button>
      </Confirmation>
    </>
  )
}
