/*
 * Shows at the end of a pool row what is known of its file: a spinner, an error, a length, or
 * nothing yet. The state of the preparation goes before the duration, so a length is shown just
 * for items that are neither being prepared nor failed. Errors that may pass get a muted label,
 * others a red one, and the explanation waits in a tooltip.
 */
import type { ParseKeys } from 'i18next'
import { useTranslation } from 'react-i18next'
import type { PoolItem } from '../../../../common/videos'
import { cn } from '../../../kit/cn'
import { badgeVariants } from '../../../kit/controls/Badge'
import { Spinner } from '../../../kit/controls/Spinner'
import { Tooltip, TooltipPopup, TooltipTrigger } from '../../../kit/overlays/Tooltip'
import { useFileProblemText } from '../../../media/fileProblems'
import type { MediaKind } from '../../../media/mediaFiles'
import { useMediaTexts } from '../../../media/mediaTexts'

/**
 * A video of exactly 2 seconds is not short, as the comparison is strict.
 */
const SHORT_CLIP_SECONDS = 2

/** What is told of a clip in other words than of other files. */
const NORMALIZE_ERROR_KEYS = {
  TOO_SHORT: 'mediaPool.tooShortError',
  PROBE_FAILED: 'mediaPool.unreadableHint',
  COPYING: 'mediaPool.copyingHint',
  FFMPEG_ENDED: 'mediaPool.ffmpegEnded',
} as const

/** What may pass by itself is no error yet. */
const PASSING_LABELS: Record<string, ParseKeys | undefined> = {
  PROBE_FAILED: 'mediaPool.unreadable',
  COPYING: 'mediaPool.copying',
}

interface PoolItemStatusProps {
  item: PoolItem
  type: MediaKind
}

/** How long a clip is, or what is wrong with it. */
export function PoolItemStatus({ item, type }: PoolItemStatusProps) {
  // The order of the checks matters: a failed clip of 0.4 seconds has to show its error and not
  // the badge for short clips.
  const { normalizeStatus, normalizeError, duration } = item
  if (normalizeStatus === 'normalizing') return <Spinner className="size-4 shrink-0" />
  if (normalizeStatus === 'error') return <ItemError error={normalizeError} />
  // Compared with undefined, so that a duration of 0 is still shown.
  if (duration === undefined) return null
  // A voice is heard whole, however short it is.
  if (type === 'video' && duration < SHORT_CLIP_SECONDS) return <ShortClip duration={duration} />
  // Whole seconds, rounded down: 12.9 becomes 12s, and a sound of 0.4 seconds reads 0s.
  return <span className="text-muted-foreground text-xs tabular-nums">{Math.floor(duration)}s</span>
}

/**
 * Keeps one decimal, also for whole numbers, in the notation of the current language: 1 is shown
 * as 1.0 in English.
 */
function ShortClip({ duration }: { duration: number }) {
  const { t, i18n } = useTranslation()
  const tenths = Math.floor(duration * 10) / 10 // rounded, 1.96 would be 2.0
  return (
    <Tooltip>
      <TooltipTrigger delay={0} className={`${badgeVariants({ variant: 'warning' })} cursor-help!`}>
        {tenths.toLocaleString(i18n.language, { minimumFractionDigits: 1 })}s ·{' '}
        {t('mediaPool.shortClipBadge')}
      </TooltipTrigger>
      <TooltipPopup>{t('mediaPool.shortClip')}</TooltipPopup>
    </Tooltip>
  )
}

function ItemError({ error }: { error: string | undefined }) {
  const { t } = useTranslation()
  const texts = useMediaTexts()
  const problemText = useFileProblemText()
  // A missing code looks up the empty key, which has no entry, and so gets the look of a real
  // error.
  const passingLabel = PASSING_LABELS[error ?? '']
  const look = cn(
    'shrink-0 text-xs',
    passingLabel ? 'text-muted-foreground' : 'text-destructive-foreground',
  )
  // Without a code there is nothing to explain, so the label stands without a tooltip.
  if (!error) return <span className={look}>{t('mediaPool.error')}</span>
  const isKnown = (code: string): code is keyof typeof NORMALIZE_ERROR_KEYS =>
    code in NORMALIZE_ERROR_KEYS
  // The explanation is sought in three steps: the texts for clips above, then those shared by all
  // files, and last a general sentence with the raw error below it.
  return (
    <Tooltip>
      <TooltipTrigger
        delay={0}
        className={`${look} focus-ring cursor-help rounded-xs underline decoration-dotted underline-offset-4`}
      >
        {t(passingLabel ?? 'mediaPool.error')}
      </TooltipTrigger>
      <TooltipPopup className="max-w-64 wrap-anywhere">
        {isKnown(error)
          ? t(NORMALIZE_ERROR_KEYS[error])
          : (problemText(error) ?? (
              <>
                {texts.notPrepared}
                <span className="mt-1 block text-muted-foreground">{error}</span>
              </>
            ))}
      </TooltipPopup>
    </Tooltip>
  )
}
