/*
 * Puts a video back in the queue by a button that takes one of three ways. If the account has no
 * room left today, the button is disabled and says why. A cancelled video is queued again at once.
 * For one whose outcome is unsure a dialog opens first, because posting it again might put it on
 * TikTok twice.
 */
import { RotateCcw } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { outcomeOf } from '../../../../../common/tiktok/outcome'
import { focusNode } from '../../../../kit/canvas/useLeadToStep'
import { Button } from '../../../../kit/controls/Button'
import { IconAction } from '../../../../kit/controls/IconAction'
import { Confirmation } from '../../../../kit/overlays/Confirmation'
import { WhyDisabled } from '../../../../kit/overlays/WhyDisabled'
import { showPosts } from '../../work/showPosts'
import type { UploadRow } from '../../work/tiktokState'
import { useTikTokWork } from '../../work/tiktokWork'

interface PostAgainProps {
  row: UploadRow
  /** Of its account. */
  account: string
}

/** Posts a cancelled video after all, or one that may be on TikTok, once the user has looked there. */
export function PostAgain({ row, account }: PostAgainProps) {
  const { t } = useTranslation()
  const { actions, remainingByProfile } = useTikTokWork()
  const [isAsking, setAsking] = useState(false)
  const { id, profileId, videoName } = row
  // An account whose remaining count isn't known is treated as having room: undefined becomes 1,
  // while a known 0 disables the button.
  const hasRoom = (remainingByProfile[profileId] ?? 1) > 0
  const mayBeThere = outcomeOf(row) === 'unsure'
  const button = (
    <IconAction
      size="icon-sm"
      label={t('tiktok.uploader.requeue')}
      name={`${videoName}, ${account}`}
      disabled={!hasRoom}
      onClick={() => (mayBeThere ? setAsking(true) : actions.requeue(id))}
    >
      <RotateCcw />
    </IconAction>
  )
  if (!hasRoom) {
    return <WhyDisabled reason={t('tiktok.uploader.requeueNoRoom')}>{button}</WhyDisabled>
  }
  // Looking at the posts leaves the dialog open, so the user can come back to it and decide.
  return (
    <>
      {button}
      {mayBeThere && (
        <Confirmation
          open={isAsking}
          onOpenChange={setAsking}
          title={t('tiktok.posts.missingTitle')}
          description={t('tiktok.posts.missingDescription')}
          subject={videoName}
          cancel={t('common.cancel')}
        >
          <Button variant="outline" onClick={() => showPosts(profileId)}>
            {t('tiktok.posts.show', { name: account })}
          </Button>
          <Button
            onClick={() => {
              // The dialog is closed before the video is queued, as the row may then lose this
              // button and the dialog along with it. For the same reason the focus goes to the
              // results card, not back to the button.
              setAsking(false)
              actions.requeue(id)
              setTimeout(() => focusNode('results')) // once the dialog has gone
            }}
          >
            {t('tiktok.uploader.requeue')}
          </Button>
        </Confirmation>
      )}
    </>
  )
}
