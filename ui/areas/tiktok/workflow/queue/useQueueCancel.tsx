/*
 * Holds back a cancellation until the user confirms it. `ask` stores the request and opens the
 * dialog, whose texts are derived from that request; its button then runs `cancel`, which hands
 * the ids to the work's actions and closes the dialog. The caller has to render `question`, or
 * nothing appears.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { focusNode } from '../../../../kit/canvas/useLeadToStep'
import { Button } from '../../../../kit/controls/Button'
import { Confirmation } from '../../../../kit/overlays/Confirmation'
import { useTikTokWork } from '../../work/tiktokWork'
import { type QueueCancelRequest, queueCancelTexts } from './queueCancel'

/** Cancels videos of the queue once the user has agreed. `question` is to be drawn. */
export function useQueueCancel() {
  const { t } = useTranslation()
  const { actions } = useTikTokWork()
  // Kept apart from `isAsking` and not cleared on closing, so the dialog still has its texts while
  // it disappears.
  const [asked, setAsked] = useState<QueueCancelRequest | null>(null)
  const [isAsking, setAsking] = useState(false)
  const texts = asked && queueCancelTexts(asked, t)

  function cancel() {
    // A single video goes without a toast from here; a day or an account is cancelled in one call
    // and confirmed with one.
    if (asked?.kind === 'video') for (const id of asked.ids) actions.cancelVideo(id)
    else if (asked) {
      actions.cancelVideos(asked.ids)
      toast.info(t('tiktok.uploader.takenBack'))
    }
    setAsking(false)
    setTimeout(() => focusNode('results')) // once the dialog has gone
  }
  return {
    ask(request: QueueCancelRequest) {
      setAsked(request)
      setAsking(true)
    },
    question: (
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={texts?.title ?? ''}
        description={texts?.description ?? ''}
        cancel={t('tiktok.uploader.cancelOneKeep')}
      >
        <Button variant="destructive" onClick={cancel}>
          {texts?.action}
        </Button>
      </Confirmation>
    ),
  }
}
