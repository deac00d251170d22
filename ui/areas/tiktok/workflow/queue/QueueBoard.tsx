/*
 * Turns the flat list of upload rows into a board: a filter by account, a summary and one group
 * for each day. The chosen account narrows the summary, the days and the files of the preview
 * alike. Cancel requests from the summary, the days and the rows all go to one hook, whose
 * question is rendered below the list, and a single preview dialog serves all rows.
 */
import { useState } from 'react'
import { dayKeyOf } from '../../../../../common/tiktok'
import { MediaPreviewDialog } from '../../../../media/MediaPreviewDialog'
import { useTikTokProfiles } from '../../work/tiktokProfiles'
import type { UploadRow } from '../../work/tiktokState'
import { ALL, QueueAccountFilter } from './QueueAccountFilter'
import { QueueAccountSummary } from './QueueAccountSummary'
import { QueueDayGroup } from './QueueDayGroup'
import { QueueWaits } from './QueueWaits'
import { daysOf, summarize, summarizeAccounts } from './queueRows'
import { useQueueCancel } from './useQueueCancel'

/** The videos on their way to TikTok and what has become of them, by account and day. */
export function QueueBoard({ rows }: { rows: UploadRow[] }) {
  const [chosenId, choose] = useState(ALL)
  const cancelling = useQueueCancel()
  const [previewed, setPreviewed] = useState<UploadRow | null>(null)
  const accounts = summarizeAccounts(rows, useTikTokProfiles())
  // Nothing is found for ALL, nor for an account that no longer has rows here; either way the
  // board falls back to showing everything.
  const account = accounts.find(({ profile }) => profile.id === chosenId)
  const days = daysOf(
    account ? rows.filter(({ profileId }) => profileId === chosenId) : rows,
    dayKeyOf(new Date()),
  )

  // The account is part of each group's key, so changing the filter mounts the groups anew and the
  // first day is open again, whatever was folded before.
  return (
    <>
      <div className="nowheel min-h-0 grow overflow-y-auto overscroll-contain">
        <div className="grid gap-2 border-b p-3">
          <QueueAccountFilter accounts={accounts} selected={account} onSelect={choose} />
          <QueueAccountSummary
            summary={account ?? summarize(rows)}
            account={account}
            onCancel={cancelling.ask}
          />
          <QueueWaits />
        </div>
        {days.map((day, index) => (
          <QueueDayGroup
            key={`${account?.profile.id} ${day.day}`}
            group={day}
            defaultOpen={index === 0}
            hideProfile={account !== undefined}
            onCancel={cancelling.ask}
            onPreview={setPreviewed}
          />
        ))}
      </div>
      {cancelling.question}
      <MediaPreviewDialog
        file={previewed && fileOf(previewed)}
        files={days.flatMap(({ rows }) => rows.map(fileOf))}
        onClose={() => setPreviewed(null)}
      />
    </>
  )
}

/**
 * The preview takes its files from the shown days, folded ones included, and so stays within the
 * chosen account.
 */
const fileOf = ({ videoName, videoPath }: UploadRow) => ({ name: videoName, path: videoPath })
