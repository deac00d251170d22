import { type RefObject, useEffect, useEffectEvent, useRef } from 'react'
import { isBehindDialog } from '../../../kit/isBehindDialog'
import { useWork } from '../../../project/work'
import { isEditableTarget } from '../../../timeline/isEditableTarget'
import { isSnapping } from '../work/editorView'
import { editorWork } from '../work/editorWork'
import { COMMANDS, type EditorCommand } from './commands'
import { timelineStop } from './timelineStop'

type KeyAction = Pick<EditorCommand, 'isPossible' | 'run'>

const BY_KEYS = new Map<string, KeyAction>(
  Object.values<EditorCommand>(COMMANDS).flatMap((command) =>
    command.keys ? [[command.keys, command]] : [],
  ),
)
  .set('Space', {
    isPossible: ({ document }) => document.get().clips.length > 0,
    run: ({ clock }) => clock.toggle(),
  })
  .set('N', { isPossible: () => true, run: () => isSnapping.set((now) => !now) })

function keysOf({ ctrlKey, metaKey, altKey, key }: KeyboardEvent): string {
  if (altKey) return ''
  const name = key === ' ' ? 'Space' : key.length === 1 ? key.toUpperCase() : key
  return ctrlKey || metaKey ? `Mod+${name}` : name
}

const PRESSABLE = 'a, button, summary, input:not([type=range]), [role=button]'

/**
 * What the space bar presses: a control that the keyboard has led to. Whether it has can be told only when that
 * gets the focus, for the next key makes it look so in any case.
 */
function usePressedBySpace() {
  const control = useRef<EventTarget>(null)
  useEffect(() => {
    const onFocus = ({ target }: Event) => {
      const isLedTo = target instanceof Element && target.matches(':focus-visible')
      control.current = isLedTo && target.matches(PRESSABLE) ? target : null
    }
    const onPress = () => {
      control.current = null
    }
    addEventListener('focusin', onFocus)
    addEventListener('pointerdown', onPress, true)
    return () => {
      removeEventListener('focusin', onFocus)
      removeEventListener('pointerdown', onPress, true)
    }
  }, [])
  return control
}

/** Whether Escape leads out of a field. It also ends a word that is put together, and empties a search. */
const isLeft = ({ target, isComposing }: KeyboardEvent) =>
  !isComposing &&
  target instanceof Element &&
  target.matches('textarea, input:not([type=search]), [type=search]:placeholder-shown')

/** Without what stands in front of it, such as a menu, which is beside it in the document. */
const pageOf = (element: Element | null) => element?.closest('body > *')

/** What is typed while the editor is open, unless it is meant for a text or for something in front of it. */
export function useEditorShortcuts(editorRef: RefObject<HTMLElement | null>): void {
  const work = useWork(editorWork)
  const pressedBySpace = usePressedBySpace()
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const { target } = event
    const isInFront =
      target !== document.body && !pageOf(editorRef.current)?.contains(target as Node)
    if (isInFront || isBehindDialog(editorRef.current)) return
    if (event.key === 'Escape' && isLeft(event)) timelineStop()?.focus()
    if (isEditableTarget(target)) return
    const keys = keysOf(event)
    if (keys === 'Space' && target === pressedBySpace.current) return
    const action = BY_KEYS.get(keys)
    if (!action?.isPossible(work)) return
    event.preventDefault()
    if (!event.repeat) action.run(work)
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    addEventListener('keydown', listener)
    return () => removeEventListener('keydown', listener)
  }, [])
}
