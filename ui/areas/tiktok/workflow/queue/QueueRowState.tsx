import { Check, Clock, LoaderCircle, RotateCcw, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { isUnderWay, isWaiting, outcomeOf } from '../../../../../common/tiktok/outcome'
import { IconAction } from '../../../../kit/controls/IconAction'
import { Progress } from '../../../../kit/controls/Progress'
import { StatusBadge } from '../../../../kit/controls/StatusBadge'
import { WhyDisabled } from '../../../../kit/overlays/WhyDisabled'
import type { UploadRow } from '../../work/tiktokState'
import { useTikTokWork } from '../../work/tiktokWork'
import type { useRowTexts } from './useRowTexts'

interface QueueRowStateProps {
  row: UploadRow
  texts: ReturnType<typeof useRowTexts>
}

/** What has come in a video's way, and how much of it is uploaded. */
export function QueueRowNotes({ row, texts }: QueueRowStateProps) {
  const { t } = useTranslation()
  const { problem, status } = texts
  const { progress, asksPerson, isInDraft, isAccountGone, isRemade, evenPosted } = row
  const outcome = outcomeOf(row)
  const isOpen = outcome === null
  return (
    <>
      {problem && <p className="text-destructive-foreground text-xs">{problem}</p>}
      {isInDraft && (
        <p className="text-xs">
          {t(isAccountGone ? 'tiktok.uploader.accountGone' : 'tiktok.uploader.backInDraft')}
        </p>
      )}
      {isRemade && (isOpen || outcome === 'posted') && (
        <p className="text-xs">{t('tiktok.uploader.remade')}</p>
      )}
      {evenPosted && isOpen && <p className="text-xs">{t('tiktok.uploader.evenPosted')}</p>}
      {asksPerson && (
        <p className="text-warning-foreground text-xs">{t('tiktok.uploader.asksPerson')}</p>
      )}
      {isUnderWay(row) && progress !== null && <Progress value={progress} aria-label={status} />}
    </>
  )
}

/** How far a video is, and what can be done about it. */
export function QueueRowActions(props: QueueRowStateProps & { onCancel(): void }) {
  const { row, texts, onCancel } = props
  const { t } = useTranslation()
  const { actions, remainingByProfile } = useTikTokWork()
  const { id, profileId, videoName } = row
  const { account, status, tone } = texts
  const name = `${videoName}, ${account}`
  const isBusy = isUnderWay(row)
  return (
    <>
      <StatusBadge
        tone={tone}
        label={status}
        icon={
          isBusy ? <LoaderCircle /> : isWaiting(row) ? <Clock /> : tone === 'success' && <Check />
        }
        spinning={isBusy}
      />
      {outcomeOf(row) === 'cancelled' && (
        <Requeue
          name={name}
          hasRoom={(remainingByProfile[profileId] ?? 1) > 0}
          onClick={() => actions.requeue(id)}
        />
      )}
      {isWaiting(row) && (
        <IconAction
          size="icon-sm"
          label={t('tiktok.uploader.cancelOne')}
          name={name}
          onClick={onCancel}
        >
          <X />
        </IconAction>
      )}
    </>
  )
}

interface RequeueProps {
  /** Of the video. */
  name: string
  hasRoom: boolean
  onClick(): void
}

function Requeue({ name, hasRoom, onClick }: RequeueProps) {
  const { t } = useTranslation()
  const button = (
    <IconAction
      size="icon-sm"
      label={t('tiktok.uploader.requeue')}
      name={name}
      disabled={!hasRoom}
      onClick={onClick}
    >
      <RotateCcw />
    </IconAction>
  )
  if (hasRoom) return button
  return <WhyDisabled reason={t('tiktok.uploader.requeueNoRoom')}>{button}</WhyDisabled>
}
