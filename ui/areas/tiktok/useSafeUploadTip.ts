import { useState } from 'react'
import { z } from 'zod'
import { dayKeyOf } from '../../../common/tiktok'
import { recall, remember } from '../../kit/remember'

/** The day on which the user wanted to see the tip no more. */
const DISMISSED_KEY = 'quorvane:safe-upload-tip-dismissed'

/**
 * The tip on posting safely, for `SafeUploadTipDialog`. It opens by itself when it becomes due before the
 * user's eyes, and then they can have it stay away for the day.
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
    if (isDue && recall(DISMISSED_KEY, z.string().nullable().catch(null)) !== today()) open(true)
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

const today = () => dayKeyOf(new Date())
