import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { DriveCallback } from '../../../../common/drive'
import { onHostEvent } from '../../../client/ipcClient'
import { describeError, logError } from '../../../client/logging'
import { driveStatusQuery, driveStatusQueryKey } from '../driveHooks'
import { setDriveAutoBackup } from './autoBackup'
import { connectDrive, disconnectDrive } from './driveClient'
import type { DriveProblem } from './driveProblem'
import { watchWindowReturn } from './watchWindowReturn'

export interface DriveConnection {
  /** What the user has asked for and still waits for. */
  underWay: 'connect' | 'disconnect' | null
  problem: DriveProblem | null
  /** The user allows it in the browser. */
  connect(): void
  disconnect(): void
}

/** Connects the user's Drive, which also switches the automatic backup on, and disconnects it. */
export function useDriveConnection(onConnected = () => {}): DriveConnection {
  const queryClient = useQueryClient()
  const [underWay, setUnderWay] = useState<DriveConnection['underWay']>(null)
  const [problem, setProblem] = useState<DriveProblem | null>(null)
  /** Stays when the user comes back without an answer: they may still give one. */
  const awaitsAnswer = useRef(false)

  const end = (problem: DriveProblem | null) => {
    awaitsAnswer.current = false
    setUnderWay(null)
    setProblem(problem)
  }
  const refreshStatus = () => queryClient.invalidateQueries({ queryKey: driveStatusQueryKey })
  async function start(step: 'connect' | 'disconnect', request: () => Promise<void>) {
    setProblem(null)
    setUnderWay(step)
    try {
      await request()
    } catch (error) {
      logError(`[drive] ${step} failed: ${describeError(error)}`)
      end(step === 'connect' ? 'settings.driveFailed' : 'drive.disconnectFailed')
    }
  }

  const onAnswer = useEffectEvent((status: DriveCallback['status']) => {
    if (!awaitsAnswer.current) return
    if (status === 'connected') {
      end(null)
      setDriveAutoBackup(true)
      refreshStatus()
      onConnected()
    } else {
      end(status === 'denied' ? 'settings.driveDenied' : 'settings.driveFailed')
    }
  })
  /** Whoever has allowed it may come back without the link that tells so. */
  const onReturn = useEffectEvent(async () => {
    const query = { ...driveStatusQuery, staleTime: 0 }
    const drive = await queryClient.fetchQuery(query).catch(() => null)
    if (drive?.connected && !drive.needsReconnect) onAnswer('connected')
    else setUnderWay(null)
  })
  useEffect(() => onHostEvent('drive:callback', ({ status }) => onAnswer(status)), [])
  useEffect(
    () => (underWay === 'connect' ? watchWindowReturn(() => onReturn()) : undefined),
    [underWay],
  )

  return {
    underWay,
    problem,
    connect: () =>
      start('connect', () => {
        awaitsAnswer.current = true
        return connectDrive()
      }),
    disconnect: () =>
      start('disconnect', async () => {
        await disconnectDrive()
        setDriveAutoBackup(false)
        await refreshStatus()
        end(null)
      }),
  }
}
