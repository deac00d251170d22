import { Image, type LucideIcon, Square, Type } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import {
  type FreeformConfig,
  type FreeformLayer,
  layerTiming,
} from '../../../../common/titles/freeformConfig'
import { CutText } from '../../../kit/content/CutText'
import { Button } from '../../../kit/controls/Button'
import { FrameStrip } from '../../../timeline/FrameStrip'
import { TimelinePlayhead } from '../../../timeline/TimelinePlayhead'
import { TimelineRuler } from '../../../timeline/TimelineRuler'
import { TimelineViewport } from '../../../timeline/TimelineViewport'
import type { TimelineZoom } from '../../../timeline/timelineZoom'
import { useScrubDrag } from '../../../timeline/useTimelineDrag'
import { retimeFreeformLayers, SHORTEST_SEC, stretchLayersToHold } from '../design/layerTimes'
import { HOLD_MIN_SEC } from '../timeLimit'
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
  onSelect(ids: string[]): void
  onChange(design: FreeformConfig): void
}

const LAYER_ICONS: Record<FreeformLayer['kind'], LucideIcon> = {
  text: Type,
  image: Image,
  box: Square,
}

const RULER = 'h-7'
const BAR = 'mt-1 h-7'
const STRIP_PX = 40

/** When the title and each of its layers are seen; what lies in front stands above. */
export function TitleTimeline({ path, player, zoom, design, ...props }: TitleTimelineProps) {
  const { t } = useTranslation()
  const { selected, disabled, onSelect, onChange } = props
  const { duration, videoRef } = player
  const box = useRef<HTMLDivElement>(null)
  const scrub = useScrubDrag(player.seek, box, duration)
  const layers = design.layers.toReversed()
  const bar = { boxRef: box, duration, disabled }

  return (
    <div data-slot="title-timeline" className="grid grid-cols-[8rem_1fr]">
      <div>
        <div className={RULER} />
        <RowLabel active={selected.length === 0} onClick={() => onSelect([])}>
          {t('titleWorkflow.titleTrack')}
        </RowLabel>
        {layers.map((layer) => (
          <RowLabel
            key={layer.id}
            icon={LAYER_ICONS[layer.kind]}
            active={selected.includes(layer.id)}
            onClick={() => onSelect([layer.id])}
          >
            {layerLabel(layer, t(`autoThumbnail.freeform.${layer.kind}Layer`))}
          </RowLabel>
        ))}
      </div>
      <TimelineViewport zoom={zoom} boxRef={box} videoRef={videoRef} duration={duration}>
        <div className={`relative cursor-pointer touch-none ${RULER}`} {...scrub}>
          <TimelineRuler duration={duration} zoom={zoom.zoom} />
        </div>
        <div className={`relative ${BAR}`}>
          <TitleRangeBar
            {...bar}
            start={design.startSec}
            hold={design.holdSec}
            holdMin={HOLD_MIN_SEC}
            active={selected.length === 0}
            onPick={() => onSelect([])}
            onChange={(startSec, holdSec) =>
              onChange({
                ...design,
                ...{ startSec, holdSec },
                layers: stretchLayersToHold(design.layers, design.holdSec, holdSec),
              })
            }
          />
        </div>
        {layers.map((layer) => {
          const { from, to } = layerTiming(design, layer)
          return (
            <div key={layer.id} className={`relative ${BAR}`}>
              <TitleRangeBar
                {...bar}
                start={from}
                hold={to - from}
                holdMin={SHORTEST_SEC}
                active={selected.includes(layer.id)}
                onPick={() => onSelect([layer.id])}
                onChange={(start, hold) =>
                  onChange(retimeFreeformLayers(design, layer.id, start, start + hold))
                }
              />
            </div>
          )
        })}
        <div className="mt-1 cursor-pointer touch-none" {...scrub}>
          <FrameStrip path={path} size={player.loaded} duration={duration} height={STRIP_PX} />
        </div>
        <TimelinePlayhead videoRef={videoRef} duration={duration} />
      </TimelineViewport>
    </div>
  )
}

interface RowLabelProps {
  icon?: LucideIcon
  active: boolean
  onClick(): void
  children: string
}

const RowLabel = ({ icon: Icon, active, onClick, children }: RowLabelProps) => (
  <Button
    variant="ghost"
    size="sm"
    aria-pressed={active}
    className={`w-full justify-start px-2 font-normal aria-pressed:bg-accent aria-pressed:font-medium ${BAR}`}
    onClick={onClick}
  >
    {Icon && <Icon />}
    <CutText>{children}</CutText>
  </Button>
)

/** What the user calls a layer, or else how its text begins. */
const layerLabel = ({ name, text }: FreeformLayer, fallback: string) =>
  name.trim() || text.trim().split('\n')[0] || fallback
