/*
 * Draws a column of row buttons beside a zoomable timeline with a ruler, one bar for the title,
 * one for each layer, the lanes of texts in time and a strip of frames. Both columns are built
 * from the same `rows` and `TEXT_LANES` in the same order, and this alone keeps a label next to
 * its bar. Picking a row or a bar reports the ids to the parent. Dragging a bar hands over a
 * function that sets the new times, while dragging on the ruler or the strip moves the player.
 */
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { type FreeformConfig, layerTiming } from '../../../../common/titles/freeformConfig'
import { Button } from '../../../kit/controls/Button'
import { FrameStrip, wholeFilm } from '../../../timeline/FrameStrip'
import { TimelinePlayhead } from '../../../timeline/TimelinePlayhead'
import { TimelineRuler } from '../../../timeline/TimelineRuler'
import { TimelineViewport } from '../../../timeline/TimelineViewport'
import type { TimelineZoom } from '../../../timeline/timelineZoom'
import { useScrubDrag } from '../../../timeline/useTimelineDrag'
import { TEXT_LANES } from '../clips/textClip'
import { ownTextOf } from '../design/layerTexts'
import { retimeFreeformLayers, retimeTitle, SHORTEST_SEC } from '../design/layerTimes'
import { HOLD_MIN_SEC } from '../work/timeLimit'
import { useClipSelection } from './clips/clipSelection'
import { LANE_ICONS } from './clips/lanes'
import { TextLaneTrack } from './clips/TextLaneTrack'
import { useTextClips } from './clips/useTextClips'
import { LayerLabel } from './LayerLabel'
import { TitleRangeBar } from './TitleRangeBar'
import type { TitlePlayer } from './useTitlePlayer'

interface TitleTimelineProps {
  path: string
  player: TitlePlayer
  zoom: TimelineZoom
  /** With what the video says. */
  design: FreeformConfig
  selected: string[]
  disabled: boolean
  /** None selects the title as a whole. */
  onPick(ids: string[]): void
  /**
   * Takes a function of the present design, not a finished one: `design` here also holds the texts
   * of this video, which the result should not carry along.
   */
  onChange(next: (present: FreeformConfig) => FreeformConfig): void
}

/**
 * Used in both columns: the labels begin with an empty box as high as the ruler, so that the first
 * label meets the first bar.
 */
const RULER = 'h-7'
/**
 * The height and gap of a row, for the buttons as well as for the bars; given to one side alone,
 * the rows would drift apart.
 */
const BAR = 'relative mt-1 h-6'
const STRIP_PX = 36

/** When the title and each of its layers are seen; what lies in front stands above. */
export function TitleTimeline(props: TitleTimelineProps) {
  const { path, player, zoom, design, selected, disabled, onPick, onChange } = props
  const { t } = useTranslation()
  const { duration, videoRef } = player
  // The box in which positions become seconds. Scrubbing and the bars share it, so that the same
  // place means the same time for both.
  const box = useRef<HTMLDivElement>(null)
  const scrub = useScrubDrag(player.seek, box, duration)
  const bar = { boxRef: box, duration, disabled }
  const { selected: selectedClip } = useTextClips()
  const { showTexts } = useClipSelection()
  // The title counts as selected when neither a layer nor a text in time is, so an empty
  // `selected` is not enough.
  const isWhole = selected.length === 0 && !selectedClip
  // Later layers lie in front, so [a, b, c] gives the rows c, b, a. `toReversed` makes a copy;
  // reversing in place would change the design itself. The label shows what this video says in the
  // layer, or the layer's own text if that is empty.
  const rows = design.layers.toReversed().map((layer) => ({
    layer,
    label: { ...layer, text: ownTextOf(design, layer) || layer.text },
    active: selected.includes(layer.id),
    onPick: () => onPick([layer.id]),
  }))

  return (
    <div data-slot="title-timeline" className="grid grid-cols-[9rem_1fr]">
      <div className="flex flex-col">
        <div className={RULER} />
        <Button {...rowLook(isWhole)} onClick={() => onPick([])}>
          <LayerLabel />
        </Button>
        {rows.map(({ layer, label, active, onPick }) => (
          <Button key={layer.id} {...rowLook(active)} onClick={onPick}>
            <LayerLabel layer={label} />
          </Button>
        ))}
        {TEXT_LANES.map((lane) => {
          // A lane button opens the texts rather than selecting one; it looks pressed while the
          // selected text lies in its lane.
          const Icon = LANE_ICONS[lane]
          return (
            <Button key={lane} {...rowLook(selectedClip?.lane === lane)} onClick={showTexts}>
              <Icon />
              {t(`titleWorkflow.texts.lane.${lane}`)}
            </Button>
          )
        })}
      </div>
      <TimelineViewport zoom={zoom} boxRef={box} videoRef={videoRef} duration={duration}>
        <div className={`relative cursor-pointer touch-none ${RULER}`} {...scrub}>
          <TimelineRuler duration={duration} zoom={zoom.zoom} />
        </div>
        <div className={BAR}>
          <TitleRangeBar
            {...bar}
            start={design.startSec}
            hold={design.holdSec}
            holdMin={HOLD_MIN_SEC}
            active={isWhole}
            onPick={() => onPick([])}
            onChange={(start, hold) => onChange((present) => retimeTitle(present, start, hold))}
          />
        </div>
        {rows.map(({ layer, active, onPick }) => {
          // The bar works with a start and a hold, the layer with a start and an end. A layer seen
          // from 2 to 5 has a hold of 3; moved to 4, it is given the times 4 and 7. A layer that
          // goes with others gets a fixed bar, which can be picked but not dragged.
          const { from, to } = layerTiming(design, layer)
          return (
            <div key={layer.id} className={BAR}>
              <TitleRangeBar
                {...bar}
                start={from}
                hold={to - from}
                holdMin={SHORTEST_SEC}
                active={active}
                isFixed={layer.goesWith.length > 0}
                onPick={onPick}
                onChange={(start, hold) =>
                  onChange((present) =>
                    retimeFreeformLayers(present, layer.id, start, start + hold),
                  )
                }
              />
            </div>
          )
        })}
        {TEXT_LANES.map((lane) => (
          <div key={lane} className={BAR}>
            <TextLaneTrack lane={lane} {...bar} onSeek={player.seek} />
          </div>
        ))}
        <div className="mt-1 cursor-pointer touch-none" {...scrub}>
          <FrameStrip
            path={path}
            size={player.loaded}
            part={wholeFilm(duration)}
            height={STRIP_PX}
          />
        </div>
        <TimelinePlayhead videoRef={videoRef} duration={duration} />
      </TimelineViewport>
    </div>
  )
}

/**
 * `aria-pressed` both tells a screen reader which row is selected and switches the look through
 * the `aria-pressed:` classes. `as const` keeps the variant and size as literals, which the props
 * of the button ask for.
 */
const rowLook = (active: boolean) =>
  ({
    variant: 'ghost',
    size: 'xs',
    'aria-pressed': active,
    className: `justify-start gap-2 font-normal aria-pressed:bg-accent aria-pressed:font-medium ${BAR}`,
  }) as const
