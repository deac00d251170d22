import { useAtom } from '@xstate/store-react'
import { Magnet, Maximize, Pause, Play, SkipBack, SkipForward } from 'lucide-react'
import type { RefObject } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { Toggle } from '../../../kit/controls/Toggle'
import { useWork } from '../../../project/work'
import { formatClockTime } from '../../../timeline/times'
import { usePlayerTime } from '../../../timeline/usePlayerTime'
import { videoEndSec } from '../document/shownClips'
import { isSnapping } from '../work/editorView'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { PlayerViewMenu } from './PlayerViewMenu'
import { PlayerZoomMenu } from './PlayerZoomMenu'

/** Plays the video and goes to its ends; `frameRef` is what fills the screen when the user wants it to. */
export function TransportBar({ frameRef }: { frameRef: RefObject<HTMLElement | null> }) {
  const { t } = useTranslation()
  const { clock } = useWork(editorWork)
  const end = useEditorDocument(videoEndSec)
  const isEmpty = useEditorDocument(({ clips }) => clips.length === 0)
  const time = usePlayerTime(clock.ref, formatClockTime)
  const isPaused = usePlayerTime(clock.ref, () => clock.paused)
  const snapping = useAtom(isSnapping)

  return (
    <div className="grid shrink-0 grid-cols-[1fr_auto_1fr] items-center gap-x-2">
      <span className="whitespace-nowrap text-muted-foreground text-sm tabular-nums">
        {time} / {formatClockTime(end)}
      </span>
      <div className="flex items-center">
        <IconAction label={t('videoEditor.player.prev')} onClick={() => clock.seek(0)}>
          <SkipBack />
        </IconAction>
        <Button
          variant="secondary"
          size="icon"
          aria-label={t(isPaused ? 'videoEditor.player.play' : 'videoEditor.player.pause')}
          disabled={isEmpty}
          onClick={() => clock.toggle()}
        >
          {isPaused ? <Play /> : <Pause />}
        </Button>
        <IconAction label={t('videoEditor.player.next')} onClick={() => clock.seek(end)}>
          <SkipForward />
        </IconAction>
      </div>
      <span className="justify-self-end text-muted-foreground text-sm">9:16</span>
      <div className="col-span-3 flex items-center justify-center gap-1">
        <PlayerZoomMenu />
        <PlayerViewMenu />
        <Toggle
          size="sm"
          pressed={snapping}
          onPressedChange={isSnapping.set}
          aria-label={t('videoEditor.player.snapping')}
          title={t('videoEditor.player.snapping')}
        >
          <Magnet />
        </Toggle>
        <IconAction
          size="icon-sm"
          label={t('videoEditor.player.fullscreen')}
          onClick={() =>
            document.fullscreenElement
              ? document.exitFullscreen()
              : frameRef.current?.requestFullscreen()
          }
        >
          <Maximize />
        </IconAction>
      </div>
    </div>
  )
}
