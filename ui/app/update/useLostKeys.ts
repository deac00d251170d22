import { type RefObject, useEffect } from 'react'

/**
 * While a popup is open, brings the keyboard back into it when the focus was lost. Else the next key
 * would go to what lies below: Escape would close another dialog there, with all that is filled in.
 */
export function useLostKeys(popup: RefObject<HTMLElement | null>, open: boolean): void {
  useEffect(() => {
    if (!open) return
    const catchKey = (event: KeyboardEvent) => {
      if (document.activeElement !== document.body) return
      event.preventDefault()
      event.stopPropagation()
      popup.current?.focus()
    }
    addEventListener('keydown', catchKey, true)
    return () => removeEventListener('keydown', catchKey, true)
  }, [popup, open])
}
