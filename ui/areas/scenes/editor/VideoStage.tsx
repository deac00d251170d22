/*
 * Shows the player's video with the look edits applied through CSS. A box shaped like the kept
 * region is fitted into the free room, then turned and mirrored, and the video inside it is
 * enlarged and shifted until that region fills the box. While cropping, the box holds the whole
 * frame plus the overlay, and pointer positions are converted back to frame fractions by measuring
 * the transformed box.
 */
import { useRef } from 'react'
import type { CropRect } from '../../../../common/media'
import type { LookEdits } from '../../../../common/scenes/edits'
import { VideoProblemNotice } from '../../../media/VideoProblemNotice'
import { CropOverlay } from './CropOverlay'
import { FULL_FRAME, stageToLocal } from './cropDrag'
import type { ScenePlayer } from './useScenePlayer'

interface VideoStageProps {
  player: ScenePlayer
  edits: LookEdits
  /** Shows the whole frame, and on it what is to stay. */
  cropping: boolean
  lockedAspect: number | null
  disabled: boolean
  onCropChange(crop: CropRect): void
}

/** The picture as it will be in the clip: cropped, then turned, then mirrored. */
export function VideoStage({ player, edits, cropping, ...crops }: VideoStageProps) {
  const { crop, rotate, flipH, flipV } = edits
  const { width, height } = player.size
  const box = useRef<HTMLDivElement>(null)
  const region = (!cropping && crop) || FULL_FRAME
  // A size of 0 falls back to 16:9, as 0 / 0 would give NaN and break the styles below.
  const ratio = width && height ? width / height : 16 / 9
  const aspect = (ratio * region.width) / region.height
  const isTurned = rotate === 90 || rotate === 270
  // The box is sized before it is turned, so at 90° or 270° its width runs along the room's
  // height. In a room of 800 x 600 an aspect of 2 gives min(800, 1200) = 800 unturned, but
  // min(600, 1600) = 600 turned.
  const [across, down] = isTurned ? ['100cqh', '100cqw'] : ['100cqw', '100cqh']

  // Percentages count from the box, not the frame: a region with x 0.2 and width 0.5 makes the
  // video 200% wide and moves it left by 40%.
  return (
    <div className="relative my-4 min-h-0 flex-1 [container-type:size]">
      <div
        ref={box}
        data-slot="stage"
        hidden={player.problem !== null}
        className={`absolute top-1/2 left-1/2 ${cropping ? '' : 'overflow-hidden'}`}
        style={{
          width: `min(${across}, ${down} * ${aspect})`,
          aspectRatio: aspect,
          // Read from the right: the box is turned first, and mirrored as it is then seen.
          transform: `translate(-50%, -50%) scale(${flipH ? -1 : 1}, ${flipV ? -1 : 1}) rotate(${rotate}deg)`,
        }}
      >
        <video
          {...player.media}
          className={`absolute max-w-none bg-black ${cropping ? '' : 'cursor-pointer'}`}
          style={{
            left: `${(-100 * region.x) / region.width}%`,
            top: `${(-100 * region.y) / region.height}%`,
            width: `${100 / region.width}%`,
            height: `${100 / region.height}%`,
          }}
        >
          <track kind="captions" />
        </video>
        {cropping && (
          <CropOverlay
            crop={crop ?? FULL_FRAME}
            toLocal={(x, y) =>
              stageToLocal((box.current as HTMLElement).getBoundingClientRect(), edits, { x, y })
            }
            lockedAspect={crops.lockedAspect}
            disabled={crops.disabled}
            onChange={crops.onCropChange}
          />
        )}
      </div>
      {player.problem && (
        <VideoProblemNotice problem={player.problem} className="h-full justify-center" />
      )}
    </div>
  )
}
