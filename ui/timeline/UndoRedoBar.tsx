/*
 * Offers undo and redo as two buttons and as keys pressed anywhere in the window. Both ways obey
 * the same two flags and end in the same callbacks, so the owner keeps the history and this code
 * holds no state of it. The key listener is added on mount and removed on unmount.
 */
import { Redo2, Undo2 } from 'lucide-react'
import { useEffect, useEffectEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { IconAction } from '../kit/controls/IconAction'
import { isBehindDialog } from '../kit/isBehindDialog'
import { isEditableTarget } from './isEditableTarget'
import { keysText } from './keys'

/** As this system has them. */
export const STEP_KEYS = { undo: keysText('Mod+Z'), redo: keysText('Mod+Shift+Z') }

interface UndoRedoBarProps {
  /** False as well while something is busy that a step back would disturb. */
  canUndo: boolean
  canRedo: boolean
  onUndo(): void
  onRedo(): void
}

/** Steps back and forth; while it is shown, the usual keys do the same. */
export function UndoRedoBar({ canUndo, canRedo, onUndo, onRedo }: UndoRedoBarProps) {
  const { t } = useTranslation()
  const bar = useRef<HTMLDivElement>(null)
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!(event.ctrlKey || event.metaKey) || isEditableTarget(event.target)) return
    // The bar's own element tells whether a dialog lies over it; the keys then do nothing here.
    if (isBehindDialog(bar.current)) return
    const key = event.key.toLowerCase()
    if (key !== 'z' && key !== 'y') return
    // Comes before the flags are checked, so the browser's own undo stays out even when there is
    // no step to take.
    event.preventDefault()
    if (key === 'z' && !event.shiftKey) {
      if (canUndo) onUndo()
    } else if (canRedo) onRedo()
  })
  useEffect(() => {
    // Added once, yet each press sees the current props, because onKeyDown is an effect event.
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    addEventListener('keydown', listener)
    return () => removeEventListener('keydown', listener)
  }, [])
  return (
    <div ref={bar} className="flex items-center">
      <IconAction
        label={t('videoEditor.undo')}
        keys={STEP_KEYS.undo}
        disabled={!canUndo}
        onClick={onUndo}
      >
        <Undo2 />
      </IconAction>
      <IconAction
        label={t('videoEditor.redo')}
        keys={STEP_KEYS.redo}
        disabled={!canRedo}
        onClick={onRedo}
      >
        <Redo2 />
      </IconAction>
    </div>
  )
}
