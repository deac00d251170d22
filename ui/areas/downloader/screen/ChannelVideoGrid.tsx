/*
 * Shows one page of a channel's videos as cards, under a bar that stays in view and acts on the
 * selection. The list, the selection and the paging come from the channel object, so the bar, the
 * cards and the pager work on the same state. Which videos are saved already is looked up by
 * folder and matched by video id. No download starts here: the grid tells its parent whether one
 * video or the selection is wanted.
 */
import { useTranslation } from 'react-i18next'
import type { TikTokVideo } from '../../../../common/downloader'
import { Pager } from '../../../kit/content/Pager'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { distinctNames } from '../../../kit/distinctNames'
import { ChannelVideoCard } from './ChannelVideoCard'
import type { Channel } from './useChannel'
import { useSavedVideos } from './useSavedVideos'

interface ChannelVideoGridProps {
  channel: Channel
  username: string
  /** Where the videos are saved. */
  folder: string
  /**
   * A video means that one alone, while 'selected' leaves it to the parent to read the selection
   * from the channel.
   */
  onDownload(what: TikTokVideo | 'selected'): void
}

/** The channel's videos, of which the user selects some. */
export function ChannelVideoGrid(props: ChannelVideoGridProps) {
  const { channel, username, folder, onDownload } = props
  const { t } = useTranslation()
  const saved = useSavedVideos(folder)
  const { videos, selected, toggle, paging } = channel
  // This return has to stay below the hooks, which React needs to run in the same order on every
  // render.
  if (videos.length === 0) return <p className="text-sm">{t('tiktok.downloader.noVideos')}</p>

  const { page, totalPages, shown, hasMore, isLoading, turnTo } = paging
  const titles = shown.map(({ title }) => title.trim() || `@${username}`)
  // Told apart within this page only, and matched by index: titles[2] and names[2] both belong to
  // shown[2].
  const names = distinctNames(titles)
  // Loading comes first, whatever else holds. While there is more to load, the number of pages
  // isn't final, so that case has its own label.
  const label = isLoading ? 'loadingMore' : hasMore ? 'pageCurrent' : 'pageOf'
  // While there is more to load, the pager gets one page extra, so 2 loaded pages are passed as 3
  // and the user can turn past the last one. A card counts as selected by object, not by id, so
  // the selection must hold the very objects that are shown.
  return (
    <section className="grid grid-cols-1 gap-4">
      <div className="sticky -top-6 z-10 -m-2 flex flex-wrap items-center gap-2 bg-background p-2">
        <SelectAll channel={channel} folder={folder} />
        <Button variant="outline" disabled={selected.length === 0} onClick={channel.clearSelection}>
          {t('tiktok.downloader.clearSelection')}
        </Button>
        <SelectingAll channel={channel} />
        <Button
          className="ms-auto"
          disabled={selected.length === 0 || channel.isSelectingAll}
          onClick={() => onDownload('selected')}
        >
          {t('tiktok.downloader.downloadSelected', { count: selected.length })}
        </Button>
      </div>
      <ul className="grid grid-cols-[repeat(auto-fill,minmax(12rem,1fr))] gap-4">
        {shown.map((video, index) => (
          <ChannelVideoCard
            key={video.id}
            video={video}
            title={titles[index] ?? ''}
            name={names[index] ?? ''}
            username={username}
            isSelected={selected.includes(video)}
            isSaved={saved.has(video.id)}
            onToggle={() => toggle(video)}
            onDownload={() => onDownload(video)}
          />
        ))}
      </ul>
      <Pager
        label={t(`tiktok.downloader.${label}`, { page, total: totalPages })}
        currentPage={page}
        totalPages={hasMore ? totalPages + 1 : totalPages}
        disabled={isLoading}
        onPageChange={turnTo}
      />
    </section>
  )
}

/**
 * One button starts and stops the run, depending on isSelectingAll. It takes the folder because
 * selectAll needs to know where saved videos would be.
 */
function SelectAll({ channel, folder }: Pick<ChannelVideoGridProps, 'channel' | 'folder'>) {
  const { t } = useTranslation()
  const { isSelectingAll, isLookingUp, selectAll, stopSelecting } = channel
  return (
    <Button
      variant="outline"
      disabled={isLookingUp}
      onClick={isSelectingAll ? stopSelecting : () => selectAll(folder)}
    >
      {t(`tiktok.downloader.${isSelectingAll ? 'stopSelecting' : 'selectAll'}`)}
    </Button>
  )
}

/** How far the selection of the whole channel has come. */
function SelectingAll({ channel }: Pick<ChannelVideoGridProps, 'channel'>) {
  const { t } = useTranslation()
  const { isSelectingAll, isSelectionCut, videos } = channel
  // The count is of the videos loaded so far, not of those selected, so it can be higher than the
  // number on the download button.
  if (isSelectingAll) {
    return (
      <p role="status" className="flex items-center gap-2 text-sm tabular-nums">
        <Spinner className="size-4 text-primary" />
        {t('tiktok.downloader.selectingAll', { count: videos.length })}
      </p>
    )
  }
  // The failure is told only when no run is going on, so a new try hides the old message at once.
  if (!isSelectionCut) return null
  return (
    <p role="alert" className="order-last w-full text-destructive-foreground text-sm">
      {t('tiktok.downloader.selectingFailed')}
    </p>
  )
}
