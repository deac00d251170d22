import { useEffect, useEffectEvent, useRef } from 'react'
import { isBehindDialog } from '../../../kit/isBehindDialog'
import { keysText } from '../../../timeline/keys'

/** As this system has them. */
export const VIDEO_KEYS = { next: keysText('Mod+Enter'), previous: keysText('Mod+Shift+Enter') }

/** These keys lead to another video, also while a text is being written. Answers the ref of what they belong to. */
export function useVideoKeys(go: (way: 1 | -1) => void) {
  const place = useRef<HTMLDivElement>(null)
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey)) return
    if (isBehindDialog(place.current)) return
    event.preventDefault() // else it would be typed into the text of the next video
    if (!event.repeat) go(event.shiftKey ? -1 : 1)
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    addEventListener('keydown', listener)
    return () => removeEventListener('keydown', listener)
  }, [])
  return place
}
