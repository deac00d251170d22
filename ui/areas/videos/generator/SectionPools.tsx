/*
 * Shows one section of the videos as a heading with its state and two cards, one for clips and one
 * for voice-overs. The cards hold no files themselves: adding and removing go to the media pool
 * actor, and the changed pools come back through `useMediaPool`.
 */
import { Check, ChevronLast, Clapperboard, Film, TriangleAlert } from 'lucide-react'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import type { PoolKey } from '../../../../common/videos'
import { Badge } from '../../../kit/controls/Badge'
import { addToPool } from '../work/addToPool'
import { selectEstimatable } from '../work/pools'
import { MediaPoolCard } from '../workflow/MediaPoolCard'
import type { GENERATOR_SECTIONS } from '../workflow/sections'
import { useMediaPool, useVideoWorkflow } from '../workflow/videoWorkflow'

/**
 * Keyed by the section's `key`, so a new section needs an icon here too.
 */
const ICONS = { open: Clapperboard, body: Film, end: ChevronLast }

type Section = (typeof GENERATOR_SECTIONS)[number]

/** The clips and voice-overs of one section of the videos. */
export function SectionPools({ section }: { section: Section }) {
  const { t } = useTranslation()
  const { mediaPoolRef } = useVideoWorkflow()
  const pools = useMediaPool((context) => context.pools)
  const { key, video, audio } = section
  const Icon = ICONS[key]
  // Adding goes through `addToPool` and not straight to the actor as removing does.
  const add = (pool: PoolKey, paths: string[]) => addToPool(mediaPoolRef, pool, paths)
  // `key` is the pool here, not the section's `key` from above. The callback stays the same
  // function as long as the actor does.
  const remove = useCallback(
    (key: PoolKey, ids: string[]) => mediaPoolRef.send({ type: 'REMOVE_FROM_POOL', key, ids }),
    [mediaPoolRef],
  )
  return (
    <section className="grid grid-cols-1 gap-3">
      <h3 className="flex items-center gap-2 font-medium">
        <Icon aria-hidden className="size-4 text-muted-foreground" />
        {t(`sections.${key}.label`)}
        <Status section={section} />
      </h3>
      <MediaPoolCard
        poolKey={video}
        type="video"
        label={t(`sections.${key}.videoLabel`)}
        description={t(`sections.${key}.videoDesc`)}
        items={pools[video]}
        onRemove={remove}
        onAddFiles={add}
      />
      <MediaPoolCard
        poolKey={audio}
        type="audio"
        label={t(`sections.${key}.audioLabel`)}
        description={t(`sections.${key}.audioDesc`)}
        items={pools[audio]}
        onRemove={remove}
        onAddFiles={add}
      />
    </section>
  )
}

function Status({ section: { video, audio } }: { section: Section }) {
  const { t } = useTranslation()
  // Clips count only if they can be used for the estimate, so a section with nothing but unusable
  // clips is still marked as missing video, although its card lists them. Voice-overs count as
  // they are.
  const hasVideo = useMediaPool(({ pools }) => selectEstimatable(pools)[video].length > 0)
  const hasVoice = useMediaPool(({ pools }) => pools[audio].length > 0)
  if (!hasVideo) {
    return (
      <Badge variant="warning">
        <TriangleAlert />
        {t('import.missingVideo')}
      </Badge>
    )
  }
  // A voice-over is optional: without one the section is still ready and just gets a second badge.
  return (
    <>
      <Badge variant="success">
        <Check />
        {t('import.sectionReady')}
      </Badge>
      {!hasVoice && <Badge variant="secondary">{t('import.noVoice')}</Badge>}
    </>
  )
}
