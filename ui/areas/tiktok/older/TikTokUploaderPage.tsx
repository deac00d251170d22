/*
 * Puts the posting workflow on a single page that uses the same work and many of the same parts as
 * the step-by-step one. What the page shows is decided in order: the runtime card until the
 * browser is ready, then a hint while there is no account, and only then the posts. The tip about
 * safe uploading is available in all three cases.
 */
import { Info } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { Card, CardHeader, CardPanel, CardTitle } from '../../../kit/controls/Card'
import { IconAction } from '../../../kit/controls/IconAction'
import { useNews } from '../../../project/work'
import { SafeUploadTipDialog } from '../SafeUploadTipDialog'
import { useSafeUploadTip } from '../useSafeUploadTip'
import { StandInNotice } from '../work/StandInNotice'
import { TikTokRuntimeCard } from '../work/TikTokRuntimeCard'
import { useTikTokRuntime } from '../work/tiktokRuntime'
import { tiktokWork, useTikTokWork } from '../work/tiktokWork'
import { BatchWaitBanner } from '../workflow/BatchWaitBanner'
import { KeepAwakeBanner } from '../workflow/KeepAwakeBanner'
import { NoAccount } from '../workflow/NoAccount'
import { QueueWaits } from '../workflow/queue/QueueWaits'
import { RunSize } from '../workflow/RunSize'
import { StartAndCancel } from '../workflow/StartAndCancel'
import { UploaderContentCard } from './UploaderContentCard'
import { UploadQueueTable } from './UploadQueueTable'

/** The posts of the TikTok workflow on one page. */
export function TikTokUploaderPage() {
  const { t } = useTranslation()
  const { profiles, drafts } = useTikTokWork()
  const { state, openInstall, refresh } = useTikTokRuntime()
  useNews(tiktokWork)
  // One video in the draft of any account is enough; an account whose draft is empty does not
  // count.
  const hasVideos = Object.values(drafts).some(({ videos }) => videos.length > 0)
  // Held by the page because two places need it: the icon beside the title opens the tip by hand,
  // and the dialog at the end shows it. The dialog stands outside the choice of content, so it
  // also works without a browser or an account.
  const tip = useSafeUploadTip(hasVideos)
  // Every other kind of state leads to the runtime card, which gets the state itself to tell them
  // apart. The start button in the header depends on this too, so it never shows without the posts
  // below it.
  const isReady = state.kind === 'ready'
  return (
    <HeaderContent
      title={t('tools.tiktokUploader.name')}
      description={t('tools.tiktokUploader.description')}
      note={
        <span className="text-warning-foreground">
          <IconAction
            size="icon-sm"
            label={t('safeUploadTip.tooltip')}
            onClick={tip.handleManualOpen}
          >
            <Info />
          </IconAction>
        </span>
      }
      extra={
        isReady &&
        profiles.length > 0 && (
          <div className="grid max-w-80 justify-items-end gap-2 text-end text-sm">
            <StartAndCancel />
          </div>
        )
      }
    >
      {!isReady ? (
        <TikTokRuntimeCard state={state} onInstall={openInstall} onRecheck={refresh} />
      ) : profiles.length === 0 ? (
        <Card>
          <NoAccount />
        </Card>
      ) : (
        <Posts />
      )}
      <SafeUploadTipDialog tip={tip} />
    </HeaderContent>
  )
}

/**
 * Rendered only once the runtime is ready and an account exists. It reads the work and the runtime
 * through the hooks itself, so the page has nothing to pass down.
 */
function Posts() {
  const { t } = useTranslation()
  const { run } = useTikTokWork()
  return (
    <div className="grid grid-cols-1 gap-4">
      <StandInNotice runtime={useTikTokRuntime().state} />
      <KeepAwakeBanner />
      <BatchWaitBanner run={run} />
      <QueueWaits />
      <RunSize />
      <div className="grid grid-cols-1 items-start gap-4 xl:grid-cols-2">
        <UploaderContentCard />
        <Card>
          <CardHeader>
            <CardTitle>
              <h2>{t('tiktok.uploader.queue')}</h2>
            </CardTitle>
          </CardHeader>
          <CardPanel>
            <UploadQueueTable />
          </CardPanel>
        </Card>
      </div>
    </div>
  )
}
