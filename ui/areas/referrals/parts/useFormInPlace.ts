import { useState } from 'react'

/** For a form that takes the place of its button. Once it is closed, the keyboard goes on at the button. */
export function useFormInPlace() {
  const [isOpen, setOpen] = useState<boolean>()
  return {
    isOpen,
    close: () => setOpen(false),
    /** Goes to the button. */
    opener: { autoFocus: isOpen === false, onClick: () => setOpen(true) },
  }
}
