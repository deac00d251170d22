/*
 * Draws one video of a draft with its thumbnail, name, notes, length and a button to remove it.
 * The notes do not exclude each other: a fault, kept settings, a title clash and a repeat post can
 * all show at once, in this order. The row changes nothing itself; preview and removal are left to
 * the callbacks of the list.
 */
import { Trash2 } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { FileName } from '../../../kit/content/FileName'
import { Button } from '../../../kit/controls/Button'
import { baseName } from '../../../kit/format'
import { useFileProblemText } from '../../../media/fileProblems'
import { ThumbnailPlayButton } from '../../../media/ThumbnailPlayButton'
import type { DraftVideo } from '../work/composeDraft'

interface TikTokVideoRowProps {
  video: DraftVideo
  /** It became a video with a title that is posted or planned. */
  isOutWithTitle: boolean
  /**
   * Called from the play button on the thumbnail.
   */
  onPreview(): void
  /**
   * The list also has to move the focus, since the pressed button goes away with the row.
   */
  onRemove(): void
}

/** A video that the chosen account is to post. */
export function TikTokVideoRow(props: TikTokVideoRowProps) {
  const { video, isOutWithTitle, onPreview, onRemove } = props
  const { t } = useTranslation()
  const fileProblemText = useFileProblemText()
  // A fault without a text of its own falls back to the general hint for unreadable files. With
  // kept, the note names the audience and the caption, and an empty caption picks the wording
  // without one. The length is left out only if it is undefined, so 0 still shows as 0s, and 59.6
  // shows as 60s.
  const { path, durationSecs, fault, kept, evenPosted } = video
  const name = baseName(path)
  return (
    <li className="flex items-center gap-3 rounded-lg p-1 hover:bg-accent/50">
      <ThumbnailPlayButton path={path} onPlay={onPreview} />
      <div className="grid min-w-0 grow gap-0.5">
        <FileName className="font-medium text-sm">{name}</FileName>
        {fault && (
          <p className="text-warning-foreground text-xs">
            {fileProblemText(fault) ?? t('mediaPool.unreadableHint')}
          </p>
        )}
        {kept && (
          <p className="truncate text-muted-foreground text-xs" title={kept.caption}>
            {t(`tiktok.uploader.kept.${kept.caption ? 'mark' : 'markNoCaption'}`, {
              audience: t(`tiktok.uploader.settings.audience.${kept.settings.whoCanWatch}`),
              caption: kept.caption,
            })}
          </p>
        )}
        {isOutWithTitle && (
          <p className="text-warning-foreground text-xs">{t('tiktok.uploader.generated.titled')}</p>
        )}
        {evenPosted && (
          <p className="text-muted-foreground text-xs">{t('tiktok.uploader.evenPosted')}</p>
        )}
      </div>
      {durationSecs !== undefined && (
        <span className="text-muted-foreground text-xs tabular-nums">
          {Math.round(durationSecs)}s
        </span>
      )}
      <Button
        variant="ghost"
        size="icon-sm"
        className="text-muted-foreground hover:text-destructive-foreground"
        aria-label={`${t('tiktok.uploader.removeVideo')}: ${name}`}
        title={t('tiktok.uploader.removeVideo')}
        onClick={onRemove}
      >
        <Trash2 />
      </Button>
    </li>
  )
}
