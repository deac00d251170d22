/*
 * Lists the texts of the selected video lane by lane, each with a field to edit it, below the
 * controls that make or clear captions. A lane without texts says why it is empty. Rows write to
 * the store by the id of their clip, and focusing a field selects its text for the whole editor,
 * so the timeline and the overlay mark it too. Captions can be made or cleared for the selected
 * video alone in the head of their lane.
 */
import { SlidersHorizontal, Trash2 } from 'lucide-react'
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { LONGEST_CLIP_TEXT } from '../../../../../common/editor'
import { Button } from '../../../../kit/controls/Button'
import { IconAction } from '../../../../kit/controls/IconAction'
import { Textarea } from '../../../../kit/controls/Textarea'
import { useKnowsWords } from '../../../../media/knowsWords'
import { AutoCaptionControls } from '../../clips/AutoCaptionControls'
import { isCaptionEligible } from '../../clips/clipBatch'
import { formatClipTimes, TEXT_LANES, type TextClip, type TextLane } from '../../clips/textClip'
import { useTitleCardStore } from '../../work/titleWork'
import { ClearAllCaptionsButton } from './ClearAllCaptionsButton'
import { useClipSelection } from './clipSelection'
import { LANE_ICONS } from './lanes'
import { useClipChanges, useTextClips } from './useTextClips'

/** The words that one video shows in time, and captions for all videos. */
export function TextsPanel() {
  const { t } = useTranslation()
  return (
    <>
      <p className="text-muted-foreground text-xs">{t('titleWorkflow.texts.intro')}</p>
      <AutoCaptionControls />
      <ClearAllCaptionsButton />
      {TEXT_LANES.map((lane) => (
        <TextLaneList key={lane} lane={lane} />
      ))}
    </>
  )
}

function TextLaneList({ lane }: { lane: TextLane }) {
  const { t } = useTranslation()
  const { clips, selected } = useTextClips()
  // `selectClip` leaves this section open, so the user can go on writing; `pickClip` goes to the
  // style section. Both stay the same between renders, which the memoized rows rely on.
  const { selectClip, pickClip } = useClipSelection()
  // Keeps the order of the stored list; nothing is sorted by time here.
  const own = clips.filter((clip) => clip.lane === lane)
  const Icon = LANE_ICONS[lane]
  return (
    <section className="grid gap-2 border-t pt-3">
      <div className="flex min-h-7 items-center gap-2">
        <Icon aria-hidden className="size-4 shrink-0" />
        <h3 className="font-medium text-sm">{t(`titleWorkflow.texts.lane.${lane}`)}</h3>
        <span className="grow text-muted-foreground text-xs">
          {t('titleWorkflow.texts.count', { count: own.length })}
        </span>
        {lane === 'caption' && <CaptionActions isEmpty={own.length === 0} />}
      </div>
      {own.length === 0 && <EmptyLane lane={lane} />}
      <ul className="grid gap-1">
        {own.map((clip) => (
          <TextClipRow
            key={clip.id}
            clip={clip}
            isSelected={clip === selected}
            onSelect={selectClip}
            onStyle={pickClip}
          />
        ))}
      </ul>
    </section>
  )
}

/** Captions of the selected video alone. */
function CaptionActions({ isEmpty }: { isEmpty: boolean }) {
  const { t } = useTranslation()
  const { state, actions } = useTitleCardStore()
  const { selectedVideo, captionProgress, rendering } = state
  // While captions are in progress or a render runs, neither button can be pressed.
  const disabled = captionProgress !== null || rendering
  // Only chooses the wording, create or recreate; both call `handleRecaption`. With no video
  // selected it is false, but then the button isn't shown.
  const isFirst = selectedVideo !== null && isCaptionEligible(selectedVideo)
  const create = t(`titleWorkflow.subtitles.${isFirst ? 'createOne' : 'recreateOne'}`)
  // `useKnowsWords` is a hook and so comes first in its condition. Behind `selectedVideo` it would
  // be skipped while no video is selected, and React needs the same hooks on each render.
  return (
    <>
      {!isEmpty && (
        <IconAction
          label={t('titleWorkflow.subtitles.clearOne')}
          size="icon-sm"
          disabled={disabled}
          onClick={() => actions.handleClearCaptions('video')}
        >
          <Trash2 />
        </IconAction>
      )}
      {useKnowsWords() && selectedVideo && (
        <Button
          variant="outline"
          size="sm"
          aria-label={`${create}: ${t('titleWorkflow.texts.lane.caption')}`}
          disabled={disabled}
          onClick={() => actions.handleRecaption(selectedVideo.id)}
        >
          {create}
        </Button>
      )}
    </>
  )
}

/**
 * Each stage that a video's captions can be in needs an entry, as `EmptyLane` looks its message up
 * without a fallback.
 */
const STAGE_KEYS = {
  idle: 'titleWorkflow.texts.laneEmpty',
  running: 'titleWorkflow.subtitles.videoRunning',
  empty: 'titleWorkflow.subtitles.videoEmpty',
  unclear: 'titleWorkflow.subtitles.videoUnclear',
  error: 'titleWorkflow.subtitles.videoFailed',
} as const

/** Says why there is nothing, and how to change that. */
function EmptyLane({ lane }: { lane: TextLane }) {
  const { t } = useTranslation()
  // Both a missing video and a video without a stage count as idle.
  const { captionStage = 'idle' } = useTitleCardStore().state.selectedVideo ?? {}
  const canTryAgain = useKnowsWords()
  // Where captions can't be made, a failure is shown as an idle lane, since there is no button to
  // try again.
  const stage = captionStage === 'error' && !canTryAgain ? 'idle' : captionStage
  // The lane of plain texts has one fixed sentence. That of captions tells the stage, in the
  // colour for errors after a failure, and adds a hint unless captions are being made right now.
  return (
    <p className="text-muted-foreground text-xs">
      {lane === 'text' ? (
        t('titleWorkflow.texts.textEmpty')
      ) : (
        <>
          <span className={stage === 'error' ? 'text-destructive-foreground' : undefined}>
            {t(STAGE_KEYS[stage])}
          </span>{' '}
          {stage !== 'running' && t('titleWorkflow.subtitles.typeHint')}
        </>
      )}
    </p>
  )
}

/**
 * The callbacks take the id, so one function serves all rows and `memo` sees no change in it.
 */
interface TextClipRowProps {
  clip: TextClip
  isSelected: boolean
  onSelect(id: string): void
  onStyle(id: string): void
}

/** One of many: it is drawn anew only when it has changed. */
const TextClipRow = memo(function TextClipRow(props: TextClipRowProps) {
  const { clip, isSelected, onSelect, onStyle } = props
  const { t } = useTranslation()
  // Takes only the changes, not `useTextClips`, which would have each row follow the whole list.
  // As `changeClip` keeps the other clips as the same objects, typing in one row leaves the rest
  // undrawn.
  const { changeClip } = useClipChanges()
  // Ties the label with the times to its field, so a click on the times focuses the field and
  // thereby selects the text.
  const id = `title-clip-${clip.id}`
  // `autoFocus` acts when a row first appears, so a text just added can be written at once. Rows
  // that are already there don't take the focus when they become selected.
  return (
    <li
      data-selected={isSelected || undefined}
      className="grid gap-1 rounded-lg p-1.5 data-selected:bg-accent"
    >
      <div className="flex min-h-6 items-center justify-between">
        <label htmlFor={id} className="text-muted-foreground text-xs tabular-nums">
          {formatClipTimes(clip)}
        </label>
        {isSelected && (
          <IconAction
            label={t('titleWorkflow.section.style')}
            size="icon-xs"
            onClick={() => onStyle(clip.id)}
          >
            <SlidersHorizontal />
          </IconAction>
        )}
      </div>
      <Textarea
        id={id}
        size="sm"
        rows={1}
        maxLength={LONGEST_CLIP_TEXT}
        autoFocus={isSelected}
        placeholder={t('titleWorkflow.texts.newText')}
        value={clip.text}
        onFocus={() => onSelect(clip.id)}
        onChange={({ currentTarget }) => changeClip(clip.id, { text: currentTarget.value })}
      />
    </li>
  )
})
