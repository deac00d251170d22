/*
 * Runs the update machine while it is mounted and hands its state down as a plain object. Tags and
 * state names become flags, and the callbacks become events, so consumers needn't know the
 * machine's structure.
 */
import { useMachine } from '@xstate/react'
import type { ReactNode } from 'react'
import { AppUpdateContext, isAutoUpdateEnabled } from '../../client/appUpdate'
import { updateMachine } from './updateMachine'

/** Looks for updates from the first frame on, whoever is signed in. */
export function UpdateProvider({ children }: { children: ReactNode }) {
  const [state, send] = useMachine(updateMachine)
  const { outcome, offered, download } = state.context
  // Only a check the user asked for has the `checking` tag; a quiet one leaves the last outcome
  // visible.
  const update = {
    status: state.hasTag('checking') ? ('checking' as const) : outcome,
    latestVersion: offered?.version ?? null,
    latestNotes: offered?.notes ?? null,
    open: state.hasTag('open'),
    isInstalling: state.matches('installing'),
    download,
    isAutoUpdateEnabled,
    isUnofficial: state.matches('unofficial'),
    triggerCheck: () => send({ type: 'CHECK' }),
    handleCancel: () => send({ type: 'LATER' }),
    handleInstall: () => send({ type: 'INSTALL' }),
    handleReopen: () => send({ type: 'REOPEN' }),
  }
  return <AppUpdateContext value={update}>{children}</AppUpdateContext>
}
