import { Check, Clock, LoaderCircle, RotateCcw, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { FileName } from '../../../../kit/content/FileName'
import { IconAction } from '../../../../kit/controls/IconAction'
import { Progress } from '../../../../kit/controls/Progress'
import { StatusBadge } from '../../../../kit/controls/StatusBadge'
import { WhyDisabled } from '../../../../kit/overlays/WhyDisabled'
import { ThumbnailPlayButton } from '../../../../media/ThumbnailPlayButton'
import type { UploadRow } from '../../work/tiktokState'
import { useTikTokWork } from '../../work/tiktokWork'
import { isActive, isWaiting } from './queueRows'
import { useRowTexts } from './useRowTexts'

interface QueueRowProps {
  row: UploadRow
  /** Of the group in which it stands. */
  day: string
  hideProfile: boolean
  onCancel(): void
  onPreview(row: UploadRow): void
}

/** One video: where it goes, when it is to be seen there, and what has come in its way. */
export function QueueRow({ row, day, hideProfile, onCancel, onPreview }: QueueRowProps) {
  const { t } = useTranslation()
  const { actions, remainingByProfile } = useTikTokWork()
  const { id, profileId, videoPath, videoName, progress } = row
  const { account, when, problem, status, tone } = useRowTexts(row, day)
  const isBusy = isActive(row)
  return (
    <li className="flex items-center gap-3 border-t py-2 first:border-t-0">
      <ThumbnailPlayButton path={videoPath} onPlay={() => onPreview(row)} />
      <div className="grid min-w-0 grow gap-0.5">
        <FileName className="font-medium text-sm">{videoName}</FileName>
        <p className="truncate text-muted-foreground text-xs">
          {[hideProfile ? '' : account, when].filter(Boolean).join(' · ')}
        </p>
        {problem && <p className="text-destructive-foreground text-xs">{problem}</p>}
        {row.isInDraft && <p className="text-xs">{t('tiktok.uploader.backInDraft')}</p>}
        {isBusy && progress !== null && <Progress value={progress} aria-label={status} />}
      </div>
      <StatusBadge
        tone={tone}
        label={status}
        icon={
          isBusy ? <LoaderCircle /> : isWaiting(row) ? <Clock /> : tone === 'success' && <Check />
        }
        spinning={isBusy}
      />
      {row.status === 'cancelled' && !row.isInDraft && (
        <Requeue
          hasRoom={(remainingByProfile[profileId] ?? 1) > 0}
          onClick={() => actions.requeue(id)}
        />
      )}
      {isWaiting(row) && (
        <IconAction size="icon-sm" label={t('tiktok.uploader.cancelOne')} onClick={onCancel}>
          <X />
        </IconAction>
      )}
    </li>
  )
}

function Requeue({ hasRoom, onClick }: { hasRoom: boolean; onClick(): void }) {
  const { t } = useTranslation()
  const button = (
    <IconAction
      size="icon-sm"
      label={t('tiktok.uploader.requeue')}
      disabled={!hasRoom}
      onClick={onClick}
    >
      <RotateCcw />
    </IconAction>
  )
  if (hasRoom) return button
  return <WhyDisabled reason={t('tiktok.uploader.requeueNoRoom')}>{button}</WhyDisabled>
}
