/*
 * Offers the actions on texts that depend on where the video stands: adding one to a lane,
 * splitting the selected one and removing it. The player's time decides whether there is room for
 * a new text and whether the selected one can be split. Selecting a text, here or elsewhere in the
 * editor, also leads a paused video to it.
 */
import { Scissors } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../../kit/controls/Button'
import { timeOf } from '../../../../timeline/player'
import { usePlayerTime } from '../../../../timeline/usePlayerTime'
import {
  isClipAt,
  roomForClip,
  splitTextClip,
  type TextClip,
  type TextLane,
} from '../../clips/textClip'
import { DEFAULT_TEXT_LOOK } from '../../clips/textLook'
import { useTitleCardStore } from '../../work/titleWork'
import { DeleteButton } from '../DeleteButton'
import type { TitlePlayer } from '../useTitlePlayer'
import { useClipSelection } from './clipSelection'
import { LANE_ICONS } from './lanes'
import { useTextClips } from './useTextClips'

/** So long after its start, a text is there in every video. */
const LEAD_SEC = 0.05

/** Adds texts where the video stands, splits the selected one there, and takes it away. */
export function ClipToolbar({ player }: { player: TitlePlayer }) {
  const { t } = useTranslation()
  const { selected, change, removeClip } = useTextClips()
  const { playing, videoRef } = player
  // Paused at 4.2 s this is 4.2; while the video plays it stays at -1, which `AddButton` takes as
  // no room.
  const now = usePlayerTime(videoRef, (sec) => (playing ? -1 : sec)) // -1: nothing here follows it
  const halves = selected && splitTextClip(selected, now)
  useSeekToClip(player, selected)
  // Puts the halves where the selected clip was and leaves the others as they are, so [a, b, c]
  // becomes [a, b1, b2, c]. `flatMap` takes a clip that isn't in an array as it is.
  const split = () =>
    change((present) => present.flatMap((clip) => (clip.id === selected?.id && halves) || clip))

  return (
    <>
      <AddButton lane="text" now={now} duration={player.duration}>
        {t('titleWorkflow.texts.add')}
      </AddButton>
      <AddButton lane="caption" now={now} duration={player.duration}>
        {t('titleWorkflow.texts.addCaption')}
      </AddButton>
      {selected && (
        <div className="flex items-center gap-1 border-s ps-2">
          <Button variant="outline" size="sm" disabled={!halves} onClick={split}>
            <Scissors />
            {t('titleWorkflow.texts.split')}
          </Button>
          <DeleteButton
            label={t('titleWorkflow.texts.remove')}
            onDelete={() => removeClip(selected.id)}
          />
        </div>
      )}
    </>
  )
}

/** Leads a video that stands still to the selected text. */
function useSeekToClip({ videoRef, seek }: TitlePlayer, clip: TextClip | null) {
  // An effect event reads the present clip without making it a trigger, so editing the times of a
  // text doesn't move the video.
  const show = useEffectEvent(() => {
    const player = videoRef.current
    if (!clip || !player?.paused || isClipAt(clip, timeOf(player))) return
    // A text from 2 to 7 s is shown at 2.05 s. One from 2 to 2.06 s is shown at its middle, 2.03
    // s, as 2.05 s would be close to its end and a still shorter one would be missed.
    seek(Math.min(clip.startSec + LEAD_SEC, (clip.startSec + clip.endSec) / 2))
  })
  const { choice } = useClipSelection()
  // Depends on `choice` rather than the id: selecting the same text again makes a new object and
  // leads back to it.
  useEffect(() => {
    if (choice) show()
  }, [choice])
}

interface AddButtonProps {
  lane: TextLane
  /** In seconds; below zero while the video plays. */
  now: number
  duration: number
  /** The label. */
  children: string
}

function AddButton({ lane, now, duration, children }: AddButtonProps) {
  const { clips, change } = useTextClips()
  const { selectClip, showTexts } = useClipSelection()
  const { captionLook, selectedVideo } = useTitleCardStore().state
  const room = now < 0 ? null : roomForClip(clips, { lane, sec: now, duration })
  // Captions can't be added by hand while those of the selected video are being made.
  const isBeingWritten = lane === 'caption' && selectedVideo?.captionStage === 'running'
  const Icon = LANE_ICONS[lane]

  function add() {
    if (!room) return
    const usual = lane === 'caption' ? captionLook : DEFAULT_TEXT_LOOK
    // The last of the lane in the order of the list, not in time. Only a lane without texts falls
    // back to the usual look.
    const look = clips.findLast((clip) => clip.lane === lane)?.look ?? usual
    const clip: TextClip = { id: crypto.randomUUID(), lane, text: '', ...room, look }
    change((present) => [...present, clip])
    selectClip(clip.id)
    showTexts() // where it is written
  }
  return (
    <Button variant="outline" size="sm" disabled={!room || isBeingWritten} onClick={add}>
      <Icon />
      {children}
    </Button>
  )
}
