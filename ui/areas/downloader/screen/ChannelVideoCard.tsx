/*
 * Draws one video of a channel as a list item that can be selected and downloaded. It keeps no
 * state of its own: the grid passes in whether the video is selected or saved, and both kinds of
 * click go back up through callbacks. An empty button lies over the whole card and takes the
 * clicks for selecting, while the download button is its sibling on a higher layer. The picture,
 * length, saved mark, title and counts are only drawn, and clicks on them land on the covering
 * button.
 */
import { Check, Download } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { TikTokVideo } from '../../../../common/downloader'
import { cn } from '../../../kit/cn'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { formatClock } from '../../../timeline/times'
import { tiktokVideoPageUrl } from './channelNames'
import { formatCompactCount } from './formatCompactCount'
import { VideoCover } from './VideoCover'

interface ChannelVideoCardProps {
  video: TikTokVideo
  /**
   * The visible text, cut off after two lines. The grid puts the channel's name here when the
   * video's own title is blank.
   */
  title: string
  /** Tells it from others with the same title. */
  name: string
  /**
   * Needed just for the page address in the tooltip.
   */
  username: string
  isSelected: boolean
  /** It is in the folder already. */
  isSaved: boolean
  onToggle(): void
  onDownload(): void
}

/** All of it selects the video, but for the button that downloads it alone. */
export function ChannelVideoCard(props: ChannelVideoCardProps) {
  const { video, title, name, username, isSelected, isSaved, onToggle, onDownload } = props
  const { t } = useTranslation()
  // The layers matter: z-1 puts the selecting button above the picture and the text, and z-2 puts
  // the download button above that one, where it can still be clicked. As the two are siblings, a
  // click on download doesn't bubble into onToggle.
  return (
    <li
      className={cn(
        'relative overflow-hidden rounded-xl border bg-card',
        isSelected && 'border-primary outline-2 outline-primary',
      )}
    >
      <button
        type="button"
        aria-pressed={isSelected}
        aria-label={name}
        title={tiktokVideoPageUrl(username, video.id)}
        onClick={onToggle}
        className="absolute inset-0 z-1 rounded-[inherit] focus-ring focus-visible:-outline-offset-2"
      />
      <div className="relative">
        <VideoCover src={video.cover} className="w-full" />
        <span
          className={cn(
            'absolute top-2 left-2 grid size-5 place-items-center rounded-sm border border-white bg-black/40',
            isSelected && 'border-primary bg-primary text-primary-foreground',
          )}
        >
          {isSelected && <Check aria-hidden className="size-3.5" strokeWidth={3} />}
        </span>
        <span className="absolute top-2 right-2 rounded-sm bg-black/60 px-1.5 py-0.5 text-white text-xs tabular-nums">
          {formatClock(Math.round(video.duration))}
        </span>
        {isSaved && (
          <Badge variant="secondary" className="absolute bottom-2 left-2">
            {t('tiktok.downloader.saved')}
          </Badge>
        )}
        <Button
          size="icon"
          variant="secondary"
          aria-label={`${t('tiktok.downloader.downloadSelected', { count: 1 })}: ${name}`}
          onClick={onDownload}
          className="absolute right-2 bottom-2 z-2 rounded-full"
        >
          <Download />
        </Button>
      </div>
      <div className="grid gap-1 p-3">
        <p className="line-clamp-2 min-h-10 text-sm">{title}</p>
        <p className="text-muted-foreground text-xs tabular-nums">
          {t('tiktok.downloader.videoStats', {
            playCount: video.playCount,
            plays: formatCompactCount(video.playCount),
            likeCount: video.diggCount,
            likes: formatCompactCount(video.diggCount),
          })}
        </p>
      </div>
    </li>
  )
}
