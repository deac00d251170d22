/*
 * Puts the page together and carries a download from the click to the queue. The looked-up channel
 * is shared by the search card and the grid, and its user decides whether videos or an empty place
 * are shown. A click in the grid only stores what is asked for, which opens the notice. Agreeing
 * then hands the videos to the download work, while closing the notice forgets them. The run and
 * the panel read that work by themselves, so nothing is passed to them.
 */
import { Clapperboard } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { TikTokVideo } from '../../../../common/downloader'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useOpenProject } from '../../../project/activeProject'
import { useNews, useWork } from '../../../project/work'
import { downloadWork } from '../work/downloadWork'
import { useSaveDir } from '../work/saveDir'
import { ChannelSearchCard } from './ChannelSearchCard'
import { ChannelUserCard } from './ChannelUserCard'
import { ChannelVideoGrid } from './ChannelVideoGrid'
import { DownloadRun } from './DownloadRun'
import { DownloadsPanel } from './DownloadsPanel'
import { NothingHere } from './NothingHere'
import { RightsNoticeDialog } from './RightsNoticeDialog'
import { useChannel } from './useChannel'

/** Finds a TikTok channel, and gets its videos into the project. */
export function TikTokDownloaderPage() {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const { actions } = useWork(downloadWork)
  useNews(downloadWork)
  const channel = useChannel()
  const { user } = channel
  // Before a channel is found there is no user, so the name may be undefined here.
  const { targetDir, downloadsDir, chooseSaveDir } = useSaveDir(dir, user?.uniqueId)
  /** What is downloaded once the user has agreed: what they have selected, or a single video. */
  const [asked, ask] = useState<TikTokVideo | 'selected' | null>(null)

  function download() {
    // The selection is read at the moment of agreeing. A single video becomes a list of one, and
    // null becomes an empty list, as flat removes the inner empty array.
    const videos = asked === 'selected' ? channel.selected : [asked ?? []].flat()
    if (user) actions.download(videos, user.uniqueId, targetDir)
    // A single download leaves the selection alone, so the user can go on with it afterwards.
    if (asked === 'selected') channel.clearSelection()
    // Closes the notice, which is open for as long as something is asked for.
    ask(null)
  }

  // The grid and the notice get the same targetDir, so once another folder is chosen, the saved
  // marks are looked up there too.
  return (
    <HeaderContent
      title={t('tools.tiktokDownloader.name')}
      extra={<OpenFolderButton path={downloadsDir} title={downloadsDir} />}
    >
      <DownloadRun />
      <div className="grid grid-cols-1 items-start gap-6 lg:grid-cols-3">
        <div className="grid grid-cols-1 gap-6 lg:col-span-2">
          <ChannelSearchCard channel={channel} />
          {user ? (
            <>
              <ChannelUserCard user={user} />
              <ChannelVideoGrid
                channel={channel}
                username={user.uniqueId}
                folder={targetDir}
                onDownload={ask}
              />
            </>
          ) : (
            <NothingHere icon={<Clapperboard />}>{t('tiktok.downloader.videosEmpty')}</NothingHere>
          )}
        </div>
        <DownloadsPanel />
      </div>
      <RightsNoticeDialog
        open={asked !== null}
        targetDir={targetDir}
        onChooseDir={chooseSaveDir}
        onAgree={download}
        onClose={() => ask(null)}
      />
    </HeaderContent>
  )
}
