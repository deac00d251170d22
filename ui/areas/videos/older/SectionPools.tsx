/*
 * Draws one section of the videos: its title with a status, then a pool of clips and one of
 * voice-overs. Both pools use the same component, told apart by the pool key and the media kind.
 * Files that are picked here go to the open project's pool, while a Drive import passes on the
 * folder of its project, as that project may be closed by the time the files arrive.
 */
import { Check, ChevronLast, Clapperboard, Film, TriangleAlert } from 'lucide-react'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import type { PoolKey } from '../../../../common/videos'
import { Badge } from '../../../kit/controls/Badge'
import type { MediaKind } from '../../../media/mediaFiles'
import { useProjectDriveImport } from '../../drive/useProjectDriveImport'
import { VoicePickerButton } from '../../voice/VoicePickerButton'
import { addToPool, addToPoolOf } from '../work/addToPool'
import { selectEstimatable } from '../work/pools'
import { MediaPoolCard } from '../workflow/MediaPoolCard'
import type { GENERATOR_SECTIONS } from '../workflow/sections'
import { useMediaPool, useVideoWorkflow } from '../workflow/videoWorkflow'

/**
 * Needs an entry for each section key; the keys are those of GENERATOR_SECTIONS.
 */
const ICONS = { open: Clapperboard, body: Film, end: ChevronLast }

type Section = (typeof GENERATOR_SECTIONS)[number]

/** The clips and voice-overs of one section of the videos. */
export function SectionPools({ section }: { section: Section }) {
  const { t } = useTranslation()
  const { key, video, audio } = section
  const Icon = ICONS[key]
  return (
    <section className="grid grid-cols-1 gap-3">
      <h3 className="flex items-center gap-2 font-medium">
        <Icon aria-hidden className="size-4 text-muted-foreground" />
        {t(`sections.${key}.label`)}
        <Status section={section} />
      </h3>
      <Pool poolKey={video} section={key} type="video" />
      <Pool poolKey={audio} section={key} type="audio" />
    </section>
  )
}

function Status({ section: { video, audio } }: { section: Section }) {
  const { t } = useTranslation()
  // Clips must pass the selector to count, but a voice-over counts as soon as it is in the pool. A
  // missing clip hides the note on the missing voice, which is shown only beside the ready badge.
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

interface PoolProps {
  poolKey: PoolKey
  section: Section['key']
  type: MediaKind
}

function Pool({ poolKey, section, type }: PoolProps) {
  const { t } = useTranslation()
  const { mediaPoolRef } = useVideoWorkflow()
  const add = (key: PoolKey, paths: string[]) => addToPool(mediaPoolRef, key, paths)
  const label = t(`sections.${section}.${type}Label`)
  // Kept the same between renders as long as the actor is, unlike add, which is made anew on each
  // render.
  const remove = useCallback(
    (key: PoolKey, ids: string[]) => mediaPoolRef.send({ type: 'REMOVE_FROM_POOL', key, ids }),
    [mediaPoolRef],
  )
  return (
    <MediaPoolCard
      poolKey={poolKey}
      type={type}
      label={label}
      description={t(`sections.${section}.${type}Desc`)}
      items={useMediaPool(({ pools }) => pools[poolKey])}
      onRemove={remove}
      onAddFiles={add}
      driveImport={useProjectDriveImport(type, poolKey, (latestDir, paths) =>
        addToPoolOf(latestDir, poolKey, paths),
      )}
    >
      {type === 'audio' && (
        <VoicePickerButton name={label} onAdd={(paths) => add(poolKey, paths)} />
      )}
    </MediaPoolCard>
  )
}
