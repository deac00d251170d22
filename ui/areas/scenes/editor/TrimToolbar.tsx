/*
 * Sets where the video starts and ends, where it is cut, and which parts are dropped, by hand or
 * by a search for changes in the picture. It keeps no edits itself: the times shown come from the
 * player, and changes go out through onEdit for trims and drops and onChangeCuts for cuts.
 * AutoSplit gets the rest of the props and runs the search, during which it shows progress and a
 * way to cancel.
 */
import { Eye, EyeOff, Scissors, Settings, WandSparkles } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { MIN_PART_GAP, type SceneEdits, toggleDroppedMark } from '../../../../common/scenes/edits'
import { Button } from '../../../kit/controls/Button'
import { BusyLabel } from '../../../kit/controls/SteadyLabel'
import { focusFirstControl } from '../../../kit/focusFirstControl'
import { TimeLeft } from '../../../kit/job/JobWorking'
import { Popover, PopoverPopup, PopoverTrigger } from '../../../kit/overlays/Popover'
import {
  Select,
  SelectItem,
  SelectPopup,
  SelectTrigger,
  SelectValue,
} from '../../../kit/overlays/Select'
import { useTaskShare } from '../../../media/useTaskShare'
import type { HostTask } from '../../../project/exportWorkflow/videoExport'
import { timeOf } from '../../../timeline/player'
import { TimeField } from '../../../timeline/TimeField'
import { ResetToolButton } from './panels/ResetToolButton'
import { SoftChangesField } from './SoftChangesField'
import { AUTO_SPLIT_PRESETS, canCutAt } from './trimming'
import type { ScenePlayer } from './useScenePlayer'

/** In seconds. Times are typed in tenths, which the length of a video seldom is. */
const HALF_A_TENTH = 0.05

interface TrimToolbarProps {
  player: ScenePlayer
  edits: SceneEdits
  /** The part that is selected on the timeline. */
  selected: number | null
  disabled: boolean
  /** The search for cuts, while one goes on. */
  detection?: HostTask
  threshold: number
  /**
   * A null trimStart or trimEnd means that this end is not trimmed. Going back to 0 or to the full
   * length therefore stores null rather than the time.
   */
  onEdit(patch: Partial<SceneEdits>): void
  /**
   * Gets the full list of cuts each time, which replaces the one before.
   */
  onChangeCuts(times: number[]): void
  onThresholdChange(threshold: number): void
  onDetect(): void
  onCancel(): void
}

/** What of the video is kept, and where it is cut. */
export function TrimToolbar({ player, edits, selected, disabled, ...props }: TrimToolbarProps) {
  const { t } = useTranslation()
  const { onEdit, onChangeCuts } = props
  // The two ends limit each other, so at least MIN_PART_GAP stays between them. An end typed
  // within half a tenth of the duration counts as the full length: with 12.34 seconds, 12.3 is
  // 0.04 short and stores null, while 12.2 is 0.14 short and is kept as a trim.
  const { duration, cuts, segments, rangeStart, rangeEnd } = player
  // Needed so that the last kept part cannot be dropped. A part already dropped can still be
  // brought back.
  const kept = segments.filter(({ dropped }) => !dropped)
  // Undefined too when the index lies past the last segment, and then the button to drop or keep
  // is not drawn.
  const part = selected === null ? undefined : segments[selected]
  // Compares with null and not with 0, as null is what stands for an untrimmed end.
  const isUntouched =
    cuts.length + edits.dropped.length === 0 && edits.trimStart === null && edits.trimEnd === null

  function cutHere() {
    // Takes the time from the video element at the moment of the press, or 0 while there is no
    // element.
    const time = player.videoRef.current ? timeOf(player.videoRef.current) : 0
    // A place that canCutAt turns down is passed over without a word. The new time goes to the end
    // of the list, which is not sorted here.
    if (canCutAt(time, rangeStart, cuts, rangeEnd)) onChangeCuts([...cuts, time])
  }
  // Takes two calls because the cuts are not among the fields that onEdit is given. The threshold
  // stays as it is.
  function reset() {
    onEdit({ trimStart: null, trimEnd: null, dropped: [] })
    onChangeCuts([])
  }

  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
      <TimeField
        label={t('editWorkflow.trimFrom')}
        value={rangeStart}
        min={0}
        max={rangeEnd - MIN_PART_GAP}
        disabled={disabled}
        onCommit={(time) => onEdit({ trimStart: time > 0 ? time : null })}
      />
      <TimeField
        label={t('editWorkflow.trimTo')}
        value={rangeEnd}
        min={rangeStart + MIN_PART_GAP}
        max={duration}
        disabled={disabled}
        onCommit={(time) => onEdit({ trimEnd: duration - time > HALF_A_TENTH ? time : null })}
      />
      <Button variant="outline" size="sm" disabled={disabled} onClick={cutHere}>
        <Scissors />
        {t('editWorkflow.addCut')}
      </Button>
      {part && selected !== null && (
        <Button
          variant="outline"
          size="sm"
          disabled={disabled || (kept.length === 1 && !part.dropped)}
          onClick={() => onEdit({ dropped: toggleDroppedMark(edits.dropped, part) })}
        >
          {part.dropped ? <Eye /> : <EyeOff />}
          {t(part.dropped ? 'editWorkflow.keepSegment' : 'editWorkflow.dropSegment', {
            index: selected + 1,
          })}
        </Button>
      )}
      <AutoSplit disabled={disabled} {...props} />
      <ResetToolButton tool="trim" disabled={disabled || isUntouched} onClick={reset} />
    </div>
  )
}

/**
 * Cancelling is not bound to disabled, since the video may be locked while the search goes on; it
 * is turned off once the search has been cancelled.
 */
type AutoSplitProps = Pick<
  TrimToolbarProps,
  'disabled' | 'detection' | 'threshold' | 'onThresholdChange' | 'onDetect' | 'onCancel'
>

/** Cuts the video where its picture changes. */
function AutoSplit({ disabled, detection, threshold, ...props }: AutoSplitProps) {
  const { t } = useTranslation()
  const presets = AUTO_SPLIT_PRESETS.map(({ key, value }) => ({
    value,
    label: t(`editWorkflow.${key}`),
  }))
  // A threshold that equals none of the presets is shown as 0.5. That changes the display alone:
  // the stored value stays until the user picks another.
  const isPreset = presets.some(({ value }) => value === threshold)
  const controls = useRef<HTMLDivElement>(null)
  // Reduced to a boolean so that the effect below does not run again, and move the focus, when the
  // task object changes in the middle of a search.
  const isDetecting = detection !== undefined
  // The work is done in the cleanup, which React runs when the search ends or the toolbar goes
  // away. The focus is moved just when it has fallen back to the body, so a user who has gone on
  // to another control is left there.
  useEffect(() => {
    if (!isDetecting) return
    // What was pressed was switched off meanwhile, and has lost the keyboard.
    const focusAgain = () =>
      document.activeElement === document.body && focusFirstControl(controls.current)
    // Waits for a later turn, when the controls can take the focus again; void keeps the timer's
    // id from being returned.
    return () => void setTimeout(focusAgain) // the list is still off
  }, [isDetecting])
  return (
    <div ref={controls} data-slot="auto-split" className="flex items-center gap-1">
      <Select
        items={presets}
        value={isPreset ? threshold : 0.5}
        disabled={disabled}
        onValueChange={(value) => value !== null && props.onThresholdChange(value)}
      >
        <SelectTrigger
          size="sm"
          className="min-w-0"
          aria-label={t('sceneDetector.sceneCountLabel')}
        >
          <SelectValue />
        </SelectTrigger>
        <SelectPopup>
          {presets.map(({ value, label }) => (
            <SelectItem key={value} value={value}>
              {label}
            </SelectItem>
          ))}
        </SelectPopup>
      </Select>
      <Button variant="outline" size="sm" disabled={disabled} onClick={props.onDetect}>
        <BusyLabel isBusy={isDetecting} icon={<WandSparkles />} busy={t('editWorkflow.detecting')}>
          {t('editWorkflow.autoDetect')}
        </BusyLabel>
      </Button>
      <Popover>
        <PopoverTrigger
          render={
            <Button
              variant="ghost"
              size="icon-sm"
              aria-label={t('sceneDetector.advancedSettings')}
              disabled={disabled}
            />
          }
        >
          <Settings />
        </PopoverTrigger>
        <PopoverPopup side="top" className="w-96" aria-label={t('sceneDetector.advancedSettings')}>
          <SoftChangesField />
        </PopoverPopup>
      </Popover>
      {detection && (
        <>
          <Searched taskId={detection.taskId} />
          <Button
            variant="ghost"
            size="sm"
            disabled={detection.isCancelled}
            onClick={props.onCancel}
          >
            {t('editWorkflow.cancel')}
          </Button>
        </>
      )}
    </div>
  )
}

/** How far the search is. */
function Searched({ taskId }: { taskId: string }) {
  // The share runs from 0 to 1. The number shown is rounded down, so 0.999 reads 99% and 100%
  // appears just at the full share, while TimeLeft reckons with the unrounded value.
  const percent = useTaskShare(taskId) * 100
  return (
    <span className="ms-1 whitespace-nowrap text-muted-foreground text-sm tabular-nums">
      {Math.floor(percent)}% <TimeLeft percent={percent} />
    </span>
  )
}
