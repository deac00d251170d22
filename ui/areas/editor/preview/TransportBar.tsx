/*
 * Shows time and length of the video and holds the buttons for playing, jumping to either end,
 * zoom, guides, snapping and full screen. Playing and seeking go straight to the clock, and the
 * time and the play button are read back from it through usePlayerTime. The length comes from the
 * editor document, snapping from an atom of the view, so neither depends on the clock.
 */
import { useAtom } from '@xstate/store-react'
import { Magnet, Maximize, Pause, Play, SkipBack, SkipForward } from 'lucide-react'
import type { RefObject } from 'react'
import { useTranslation } from 'react-i18next'
import { IconAction } from '../../../kit/controls/IconAction'
import { Toggle } from '../../../kit/controls/Toggle'
import { useWork } from '../../../project/work'
import { keysText } from '../../../timeline/keys'
import { formatClockTime } from '../../../timeline/times'
import { usePlayerTime } from '../../../timeline/usePlayerTime'
import { videoEndSec } from '../document/shownClips'
import { isSnapping } from '../work/editorView'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { PlayerViewMenu } from './PlayerViewMenu'
import { PlayerZoomMenu } from './PlayerZoomMenu'

/** Plays the video and goes to its ends; `screenRef` is what fills the screen when the user wants it to. */
export function TransportBar({ screenRef }: { screenRef: RefObject<HTMLElement | null> }) {
  const { t } = useTranslation()
  const { clock } = useWork(editorWork)
  // Serves both as the total shown beside the time and as the target of the button that goes to
  // the end, so the two agree after an edit.
  const end = useEditorDocument(videoEndSec)
  // Only playing is disabled without clips; the buttons for the ends still seek.
  const isEmpty = useEditorDocument(({ clips }) => clips.length === 0)
  const time = usePlayerTime(clock.ref, formatClockTime)
  // Read from the clock instead of being kept here, so the button is also right when something
  // else starts or stops the video, such as a key.
  const isPaused = usePlayerTime(clock.ref, () => clock.paused)
  const snapping = useAtom(isSnapping)

  // The outer columns share the remaining width equally, which keeps the play buttons in the
  // middle however long the time text is; digits of equal width keep that text from jittering. In
  // the handler for full screen, `document` is the browser's, not the editor's: if something
  // already fills the screen it is left, otherwise the element behind `screenRef` is asked to, and
  // nothing happens while that is null.
  return (
    <div className="grid shrink-0 grid-cols-[1fr_auto_1fr] items-center gap-x-2">
      <span className="whitespace-nowrap text-muted-foreground text-sm tabular-nums">
        {time} / {formatClockTime(end)}
      </span>
      <div className="flex items-center">
        <IconAction label={t('videoEditor.player.prev')} onClick={() => clock.seek(0)}>
          <SkipBack />
        </IconAction>
        <IconAction
          label={t(isPaused ? 'videoEditor.player.play' : 'videoEditor.player.pause')}
          keys={keysText('Space')}
          disabled={isEmpty}
          onClick={() => clock.toggle()}
        >
          {isPaused ? <Play /> : <Pause />}
        </IconAction>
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
          title={`${t('videoEditor.player.snapping')} (${keysText('N')})`}
        >
          <Magnet />
        </Toggle>
        <IconAction
          size="icon-sm"
          label={t('videoEditor.player.fullscreen')}
          onClick={() =>
            document.fullscreenElement
              ? document.exitFullscreen()
              : screenRef.current?.requestFullscreen()
          }
        >
          <Maximize />
        </IconAction>
      </div>
    </div>
  )
}
