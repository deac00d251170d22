/*
 * Offers to copy what one video says to the others. The videos that differ from it decide what is
 * shown: with none left, a note that it is done, else the button. If some of them were edited by
 * hand and count as designed, the button asks first; otherwise it applies at once.
 */
import { Check, Copy } from 'lucide-react'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { isVideoDesigned } from '../work/titleBatch'
import type { TitleVideo } from '../work/titleVideo'
import { useTitleCardStore } from '../work/titleWork'

/**
 * Contents are compared as JSON, so the same fields in another order would count as a difference.
 */
const says = ({ content }: TitleVideo) => JSON.stringify(content)

/** Lets all videos say what this one says. */
export function ApplyToAllControl({ video }: { video: TitleVideo }) {
  const { t } = useTranslation()
  const { state, actions } = useTitleCardStore()
  const [isAsking, setAsking] = useState(false)
  // Takes the focus when the confirmation closes: by then the button that opened it may have given
  // way to this note, which can be focused through its `tabIndex` of -1.
  const done = useRef<HTMLSpanElement>(null)
  const { videos } = state
  const count = videos.length
  const others = videos.filter((one) => says(one) !== says(video))
  // These would lose words that someone has written, hence the question and its count.
  const written = others.filter((one) => one.contentEdited && isVideoDesigned(state, one))
  if (count < 2) return null
  return (
    <>
      {others.length === 0 ? (
        <span
          ref={done}
          tabIndex={-1}
          className="flex shrink-0 items-center gap-1.5 text-muted-foreground text-sm outline-none"
        >
          <Check aria-hidden className="size-4 text-success-foreground" />
          {t('titleWorkflow.applyAll.done', { count })}
        </span>
      ) : (
        <Button
          variant="outline"
          size="sm"
          onClick={() => (written.length > 0 ? setAsking(true) : actions.handleApplyToAll())}
        >
          <Copy />
          {t('titleWorkflow.applyAll.action', { count })}
        </Button>
      )}
      <Confirmation
        finalFocus={done}
        open={isAsking}
        onOpenChange={setAsking}
        title={t('titleEditor.replaceTitle', { count: written.length })}
        description={t('titleEditor.replaceDesc', { name: video.fileName })}
        cancel={t('titleWorkflow.exportCancel')}
      >
        <Button
          onClick={() => {
            setAsking(false)
            actions.handleApplyToAll()
          }}
        >
          {t('titleEditor.replaceConfirm')}
        </Button>
      </Confirmation>
    </>
  )
}
