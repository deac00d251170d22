import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { dayKeyOf } from '../../../../../common/tiktok'
import { focusNode } from '../../../../kit/canvas/useLeadToStep'
import { Button } from '../../../../kit/controls/Button'
import { Confirmation } from '../../../../kit/overlays/Confirmation'
import { MediaPreviewDialog } from '../../../../media/MediaPreviewDialog'
import { useTikTokProfiles } from '../../work/tiktokProfiles'
import type { UploadRow } from '../../work/tiktokState'
import { useTikTokWork } from '../../work/tiktokWork'
import { ExpiredLogins } from './ExpiredLogins'
import { ALL, QueueAccountFilter } from './QueueAccountFilter'
import { QueueAccountSummary } from './QueueAccountSummary'
import { QueueDayGroup } from './QueueDayGroup'
import { type QueueCancelRequest, queueCancelTexts } from './queueCancel'
import { daysOf, summarize, summarizeAccounts } from './queueRows'

/** The videos on their way to TikTok and what has become of them, by account and day. */
export function QueueBoard({ rows }: { rows: UploadRow[] }) {
  const { t } = useTranslation()
  const { actions } = useTikTokWork()
  const [chosenId, choose] = useState(ALL)
  const [asked, setAsked] = useState<QueueCancelRequest | null>(null)
  const [isAsking, setAsking] = useState(false)
  const [previewed, setPreviewed] = useState<UploadRow | null>(null)
  const accounts = summarizeAccounts(rows, useTikTokProfiles())
  const account = accounts.find(({ profile }) => profile.id === chosenId)
  const shown = account ? rows.filter(({ profileId }) => profileId === chosenId) : rows
  const texts = asked && queueCancelTexts(asked, t)

  function ask(request: QueueCancelRequest) {
    setAsked(request)
    setAsking(true)
  }
  function cancel() {
    if (asked?.kind === 'video') for (const id of asked.ids) actions.cancelVideo(id)
    else if (asked) {
      actions.cancelVideos(asked.ids)
      toast.info(t('tiktok.uploader.takenBack'))
    }
    setAsking(false)
    setTimeout(() => focusNode('results')) // once the dialog has gone
  }

  return (
    <>
      <div className="nowheel min-h-0 grow overflow-y-auto overscroll-contain">
        <div className="grid gap-2 border-b p-3">
          <QueueAccountFilter accounts={accounts} selected={account} onSelect={choose} />
          <QueueAccountSummary
            summary={account ?? summarize(rows)}
            account={account}
            onCancel={ask}
          />
          <ExpiredLogins />
        </div>
        {daysOf(shown, dayKeyOf(new Date())).map((day, index) => (
          <QueueDayGroup
            key={`${account?.profile.id} ${day.day}`}
            group={day}
            defaultOpen={index === 0}
            hideProfile={account !== undefined}
            onCancel={ask}
            onPreview={setPreviewed}
          />
        ))}
      </div>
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
      <MediaPreviewDialog
        file={previewed && { name: previewed.videoName, path: previewed.videoPath }}
        onClose={() => setPreviewed(null)}
      />
    </>
  )
}
