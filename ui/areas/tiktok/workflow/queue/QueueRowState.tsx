/*
 * Shows the state of a queued video in two parts that stand apart in its row: notes under its
 * name, and a badge with buttons at the end. Both derive what they show from the row's outcome and
 * flags, so a row needs no state of its own here. The buttons depend on how far the video is:
 * cancel while it waits, look on TikTok where it may be there, post again once it is cancelled or
 * unsure.
 */
import { Check, Clock, ExternalLink, LoaderCircle, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import {
  isUnderWay,
  isWaiting,
  mayBeOnTikTok,
  outcomeOf,
} from '../../../../../common/tiktok/outcome'
import { invokeTiktokWindowShow } from '../../../../client/ipcClient'
import { inBackground } from '../../../../client/logging'
import { Button } from '../../../../kit/controls/Button'
import { IconAction } from '../../../../kit/controls/IconAction'
import { Progress } from '../../../../kit/controls/Progress'
import { StatusBadge } from '../../../../kit/controls/StatusBadge'
import { showPosts } from '../../work/showPosts'
import type { UploadRow } from '../../work/tiktokState'
import { PostAgain } from './PostAgain'
import type { useRowTexts } from './useRowTexts'

/**
 * The texts are made once by the row and given to both parts, so the badge and the progress bar
 * name the same status.
 */
interface QueueRowStateProps {
  row: UploadRow
  texts: ReturnType<typeof useRowTexts>
}

/** What has come in a video's way, and how much of it is uploaded. */
export function QueueRowNotes({ row, texts }: QueueRowStateProps) {
  const { t } = useTranslation()
  const { problem, status } = texts
  const { id, progress, asksPerson, isInDraft, isAccountGone, isRemade, evenPosted } = row
  const outcome = outcomeOf(row)
  // No outcome yet means that the video is still waiting or under way.
  const isOpen = outcome === null
  // Several notes can stand together. The one on a remade video is left out once the video has
  // been cancelled or has failed, and the one on even posting as soon as there is any outcome.
  // Progress is compared with null, so a bar is already there at 0.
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
        <Button
          variant="link"
          size="xs"
          className="h-auto justify-start whitespace-normal px-0 text-left text-warning-foreground underline sm:h-auto"
          onClick={() => inBackground(invokeTiktokWindowShow(id))}
        >
          {t('tiktok.uploader.asksPerson')}
        </Button>
      )}
      {isUnderWay(row) && progress !== null && <Progress value={progress} aria-label={status} />}
    </>
  )
}

/** How far a video is, and what can be done about it. */
export function QueueRowActions(props: QueueRowStateProps & { onCancel(): void }) {
  const { row, texts, onCancel } = props
  const { t } = useTranslation()
  const { profileId, videoName, isAccountGone } = row
  const { account, status, tone } = texts
  // An unsure video can be posted again only while its account exists, since the dialog for it
  // leads to that account's posts.
  const outcome = outcomeOf(row)
  const isBusy = isUnderWay(row)
  // The first icon that fits wins: a spinner while under way, a clock while waiting, a check on
  // success, and none otherwise. A video under way has no cancel button, as that one is tied to
  // waiting.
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
      {mayBeOnTikTok(row) && !isAccountGone && (
        <IconAction
          size="icon-sm"
          label={t('tiktok.posts.show', { name: account })}
          name={videoName}
          onClick={() => showPosts(profileId)}
        >
          <ExternalLink />
        </IconAction>
      )}
      {(outcome === 'cancelled' || (outcome === 'unsure' && !isAccountGone)) && (
        <PostAgain row={row} account={account} />
      )}
      {isWaiting(row) && (
        <IconAction
          size="icon-sm"
          label={t('tiktok.uploader.cancelOne')}
          name={`${videoName}, ${account}`}
          onClick={onCancel}
        >
          <X />
        </IconAction>
      )}
    </>
  )
}
