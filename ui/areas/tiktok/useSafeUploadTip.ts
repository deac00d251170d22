import { useState } from 'react'
import { z } from 'zod'
import { dayKeyOf } from '../../../common/tiktok'
import { recall, remember } from '../../kit/remember'

/** The day on which it has opened by itself since the application started. */
let openedOn = ''

/** The day on which the user wanted to see the tip no more. */
const DISMISSED_KEY = 'quorvane:safe-upload-tip-dismissed'

/**
 * The tip on posting safely, for `SafeUploadTipDialog`. Once a day it opens by itself, when it becomes due before
 * the user's eyes. Then they can have it stay away for the day, also when they start the application again.
 */
export function useSafeUploadTip(isDue: boolean) {
  const [wasDue, setWasDue] = useState(isDue)
  const [isOpen, setOpen] = useState(false)
  const [showDismissOption, setDismissOption] = useState(false)
  const open = (isByItself: boolean) => {
    setDismissOption(isByItself)
    setOpen(true)
  }
  if (isDue !== wasDue) {
    setWasDue(isDue)
    if (isDue && openedOn !== today() && dismissedOn() !== today()) {
      openedOn = today()
      open(true)
    }
  }
  return {
    isOpen,
    showDismissOption,
    handleManualOpen: () => open(false),
    handleOpenChange: setOpen,
    handleDismissToday() {
      remember(DISMISSED_KEY, today())
      setOpen(false)
    },
  }
}

const dismissedOn = () => recall(DISMISSED_KEY, z.string().nullable().catch(null))

const today = () => dayKeyOf(new Date())
