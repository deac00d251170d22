/*
 * Stacks the empty space, the clips, the hint for an empty timeline, the drop mark and the menu in
 * one box that takes dropped files and right presses. The empty space comes first and so lies
 * behind the clips, whose listbox lets pointer events through. A dragged file gives one place,
 * which both lights up a lane and sets the mark. The menu's state is kept here.
 */
import { type MouseEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useWork } from '../../../project/work'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { ClipLanes } from './ClipLanes'
import { selectLast } from './clipKeys'
import { EmptySpace } from './EmptySpace'
import { pressedClip } from './pressedClip'
import { TimelineMenu, type TimelineMenuPlace } from './TimelineMenu'
import { TimeMark } from './TimeMark'
import type { TimelinePlaces } from './timelinePlaces'
import { useMediaDrop } from './useMediaDrop'

interface TimelineLanesProps {
  places: TimelinePlaces
  /** How far the user can scroll, in pixels. */
  length: number
  /** In pixels too. */
  laneHeight: number
  onHold(isHeld: boolean): void
}

/**
 * `on` needs a value even before the first press, since the menu looks up its commands by it while
 * closed too.
 */
const NO_MENU = { on: 'lanes', x: 0, y: 0, open: false } as const

/** All that lies below the ruler. It takes in files, and has a menu wherever the user asks for one. */
export function TimelineLanes({ places, length, laneHeight, onHold }: TimelineLanesProps) {
  const { t } = useTranslation()
  const { document, actions } = useWork(editorWork)
  const isEmpty = useEditorDocument(({ clips }) => clips.length === 0)
  const [menu, setMenu] = useState<TimelineMenuPlace & { open: boolean }>(NO_MENU)
  const drop = useMediaDrop(places)

  function onContextMenu(event: MouseEvent) {
    event.preventDefault()
    const clip = pressedClip(event, document.get())
    // This comes before the menu opens, for its commands work on the selection. With A, B and C
    // selected, a press on A gives B, C, A, with A as the primary one; a press on an unselected D
    // leaves D alone. Beside the clips the selection stays as it was.
    if (clip) actions.edit(selectLast, clip.id)
    setMenu({ on: clip ? 'clip' : 'lanes', x: event.clientX, y: event.clientY, open: true })
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the toolbar and the keys do the same
    <div className="relative grow" onContextMenu={onContextMenu} {...drop.handlers}>
      <EmptySpace places={places} />
      <ClipLanes
        places={places}
        laneHeight={laneHeight}
        targetId={drop.place?.trackId}
        onHold={onHold}
      />
      {isEmpty && (
        <p
          className="pointer-events-none absolute inset-y-0 grid place-items-center text-muted-foreground text-sm"
          style={{ width: length }}
        >
          <span className="bg-background px-2">{t('videoEditor.timeline.empty')}</span>
        </p>
      )}
      <TimeMark sec={drop.place?.sec ?? null} duration={places.duration} className="bg-primary" />
      <TimelineMenu
        place={menu}
        open={menu.open}
        onClose={() => setMenu({ ...menu, open: false })}
      />
    </div>
  )
}
