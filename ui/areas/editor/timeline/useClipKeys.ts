import { type KeyboardEvent, type MouseEvent, useLayoutEffect, useRef, useState } from 'react'
import type { EditorClip } from '../../../../common/editor'
import { useWork } from '../../../project/work'
import { primaryClip, select } from '../document/editorDocument'
import { writeText } from '../work/editorView'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { clipForTab, clipTowards, selectLast, selectOnTo } from './clipKeys'
import { pressedClip } from './pressedClip'
import { showClip } from './showClip'
import type { TimelinePlaces } from './timelinePlaces'
import { timelineStop } from './timelineStop'

const LEADING = ['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'Home', 'End']

/** A control that has gone, or that was clicked and can't be pressed any more. */
const hasLostFocus = (focused: Element | null) =>
  !focused ||
  focused === document.body ||
  focused.matches(':disabled, [aria-disabled=true]:not(:focus-visible)')

/**
 * The keyboard leads from clip to clip, and selects them. It stays with a clip that is moved to another lane, and
 * goes on beside one that is deleted.
 */
export function useClipKeys(places: TimelinePlaces) {
  const { document: edited, actions } = useWork(editorWork)
  const [last, setLast] = useState<EditorClip>()
  const current = useEditorDocument((all) => clipForTab(all, last))
  if (current && current !== last) setLast(current)

  const place = current && `${current.trackId} ${current.id}`
  const drawn = useRef(place)
  useLayoutEffect(() => {
    if (drawn.current === place) return
    drawn.current = place
    const { activeElement } = document
    if (hasLostFocus(activeElement) || activeElement?.matches('[data-clip]')) {
      timelineStop()?.focus({ preventScroll: true })
    }
  }, [place])

  function onKeyDown(event: KeyboardEvent) {
    const { key, shiftKey, ctrlKey, metaKey, altKey } = event
    const all = edited.get()
    const from = pressedClip(event, all)
    if (!from || ctrlKey || metaKey || altKey) return
    if (key === 'Enter') {
      event.preventDefault()
      actions.edit(selectLast, from.id)
      writeText(from)
    }
    if (!LEADING.includes(key)) return
    event.preventDefault()
    const next = clipTowards(all, from, key) ?? from
    if (!shiftKey) actions.edit(select, [next.id])
    else if (next !== from) actions.edit(selectOnTo, from, next)
    showClip(next, places)
  }
  return {
    current,
    onKeyDown,
    /** A third click would take the focus away again from the text that a double click leads to. */
    onClick({ detail }: MouseEvent) {
      if (detail < 2) return
      const clip = primaryClip(edited.get())
      const isMeant = document.activeElement?.getAttribute('data-clip') === clip?.id
      if (isMeant) writeText(clip)
    },
  }
}
