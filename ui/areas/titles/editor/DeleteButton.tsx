import { Trash2 } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { IconAction } from '../../../kit/controls/IconAction'
import { isEditableTarget } from '../../../timeline/isEditableTarget'

interface DeleteButtonProps {
  label: string
  /** False where the user may mean something else on the screen with them. */
  hasKeys?: boolean
  onDelete(): void
}

/** The usual keys do the same, unless they are meant for a text that is being written. */
export function DeleteButton({ label, hasKeys = true, onDelete }: DeleteButtonProps) {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!['Delete', 'Backspace'].includes(event.key) || isEditableTarget(event.target)) return
    event.preventDefault()
    onDelete()
  })
  useEffect(() => {
    if (!hasKeys) return
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    addEventListener('keydown', listener)
    return () => removeEventListener('keydown', listener)
  }, [hasKeys])
  return (
    <IconAction label={label} size="icon-sm" onClick={onDelete}>
      <Trash2 />
    </IconAction>
  )
}
