import { useQuery } from '@tanstack/react-query'
import { type ReactNode, useContext } from 'react'
import type { DeviceCode } from '../../../../common/online'
import { AppUpdateContext, type AppUpdateState } from '../../../client/appUpdate'
import { Sample } from '../../../gallery/Sample'
import { SampleUser } from '../../../gallery/SampleUser'
import { user } from '../../../gallery/sampleData'
import { fetchService } from '../../../online/serviceRequest'
import { AboutCard } from '../settings/AboutCard'
import { SettingsScreen } from '../settings/SettingsScreen'

const STATUSES: AppUpdateState['status'][] = [
  'idle',
  'checking',
  'up-to-date',
  'available',
  'error',
]

export function SettingsPage() {
  return (
    <SampleUser user={user}>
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
    </SampleUser>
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
