import { createContext, useContext, useState } from 'react'
import type { SnapshotFrom } from 'xstate'
import { AppMachineContext, type appMachine } from '../appMachine'

/** Whether the screen is fading out. */
export const LeavingContext = createContext(false)

/** What a start-up screen shows of the application's state. While it fades out it stays as it was. */
export function useScreenState<Value>(
  select: (state: SnapshotFrom<typeof appMachine>) => Value,
): Value {
  const isLeaving = useContext(LeavingContext)
  const value = AppMachineContext.useSelector(select)
  const [shown, setShown] = useState({ value })
  if (isLeaving) return shown.value
  if (shown.value !== value) setShown({ value })
  return value
}
