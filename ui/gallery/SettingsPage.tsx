/*
 * Shows the settings screen, and below it the about card once for each listed update status. One
 * machine snapshot with the sample user serves the whole page, while WithUpdates gives each card
 * its own update context, so the cards can differ side by side.
 */
import { type ReactNode, useContext, useState } from 'react'
import { AppMachineContext } from '../app/appMachine'
import { AppUpdateContext, type AppUpdateState } from '../app/appUpdate'
import { AboutCard } from '../routes/settings/AboutCard'
import { SettingsScreen } from '../routes/settings/SettingsScreen'
import { appSnapshot } from '../testing/appSnapshot'
import { Sample } from './Sample'
import { user } from './sampleData'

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
  // The surrounding context comes first and supplies whatever is not named here, such as its
  // functions; the fields below must follow the spread to win over it.
  const update = {
    ...useContext(AppUpdateContext),
    status: props.status,
    latestVersion: '1.8.0',
    isAutoUpdateEnabled: true,
  }
  return <AppUpdateContext value={update}>{props.children}</AppUpdateContext>
}
