import { useQuery } from '@tanstack/react-query'
import { type ReactNode, useContext, useState } from 'react'
import type { DeviceCode } from '../../../../common/online'
import { AppMachineContext } from '../../../app/appMachine'
import { AppUpdateContext, type AppUpdateState } from '../../../client/appUpdate'
import { fetchService } from '../../../online/serviceRequest'
import { AboutCard } from '../settings/AboutCard'
import { SettingsScreen } from '../settings/SettingsScreen'
import { appSnapshot } from '../../../testing/appSnapshot'
import { Sample } from '../../../gallery/Sample'
import { user } from '../../../gallery/sampleData'

const STATUSES: AppUpdateState['status'][] = [
  'idle',
  'checking',
  'up-to-date',
  'available',
  'error',
]

export function SettingsPage() {
  const [snapshot] = useState(() => appSnapshot({ user }))
  return (
    <AppMachineContext.Provider options={{ snapshot }}>
      <main className="grid gap-8 p-6">
        <SettingsScreen />
        <Sample title="A computer to link">
          <OtherComputer />
        </Sample>
        <Sample title="AboutCard">
          {STATUSES.map((status) => (
            <WithUpdates key={status} status={status}>
              <AboutCard />
            </WithUpdates>
          ))}
        </Sample>
      </main>
    </AppMachineContext.Provider>
  )
}

function WithUpdates(props: { status: AppUpdateState['status']; children: ReactNode }) {
  const update = {
    ...useContext(AppUpdateContext),
    status: props.status,
    latestVersion: props.status === 'available' ? '1.8.0' : null,
    isAutoUpdateEnabled: true,
  }
  return <AppUpdateContext value={update}>{props.children}</AppUpdateContext>
}

/** Waits to be signed in, and shows its code. */
function OtherComputer() {
  const { data } = useQuery({
    queryKey: ['other-computer'],
    queryFn: async (): Promise<DeviceCode> => {
      const request = { method: 'POST', body: { deviceName: 'Máy của Lan' }, token: null } as const
      return (await fetchService('/server/device/initiate', request)).json()
    },
  })
  return <code>{data?.userCode}</code>
}
