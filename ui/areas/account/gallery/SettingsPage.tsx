/*
 * Shows the settings screen once for each entry in a table of update states, so that each outcome
 * can be looked at without a real check. The picked scene is laid over the surrounding update
 * context, and the cards below read that context as they would in the application. One scene also
 * adds a second computer, whose code can be typed into the link dialog next to it.
 */
import { useQuery } from '@tanstack/react-query'
import { useContext } from 'react'
import type { DeviceCode } from '../../../../common/online'
import { AppUpdateContext, type AppUpdateState } from '../../../client/appUpdate'
import { Sample, Scenes } from '../../../gallery/Sample'
import { SampleScreen } from '../../../gallery/SampleScreen'
import { fetchService } from '../../../online/serviceRequest'
import { SettingsScreen } from '../settings/SettingsScreen'

/**
 * The key is the name of the scene, and the value holds just what differs from the surrounding
 * context. An empty object, as for Settings, leaves the state of the context as it is.
 */
const SCENES: Record<string, Partial<AppUpdateState> & { hasOther?: boolean }> = {
  Settings: {},
  Checking: { status: 'checking' },
  'Up to date': { status: 'up-to-date' },
  'A new version': { status: 'available', latestVersion: '1.8.0' },
  'Not checked': { status: 'error' },
  Unofficial: { isUnofficial: true },
  'A computer to link': { hasOther: true },
}

/** The settings, with each outcome of a look for updates. */
export const SettingsPage = () => (
  <Scenes scenes={SCENES}>{(scene) => <WithUpdates {...scene} />}</Scenes>
)

function WithUpdates({ hasOther, ...changes }: (typeof SCENES)[string]) {
  // Later spreads win: the context comes first, then the switch that lets the check button appear,
  // then the scene. So Unofficial still hides the button, as isUnofficial overrules
  // isAutoUpdateEnabled in the card.
  const update = {
    ...useContext(AppUpdateContext),
    isAutoUpdateEnabled: true,
    ...changes,
  }
  return (
    <AppUpdateContext value={update}>
      <SampleScreen path="/settings" screen={hasOther ? SettingsAndOther : SettingsScreen} />
    </AppUpdateContext>
  )
}

const SettingsAndOther = () => (
  <div className="grid gap-8">
    <SettingsScreen />
    <Sample title="A computer to link">
      <OtherComputer />
    </Sample>
  </div>
)

/** Waits to be signed in, and shows its code. */
function OtherComputer() {
  // Until the answer arrives data is undefined, and the code element stays empty.
  const { data } = useQuery({
    queryKey: ['other-computer'],
    queryFn: async (): Promise<DeviceCode> => {
      const request = { method: 'POST', body: { deviceName: 'Máy của Lan' }, token: null } as const
      return (await fetchService('/server/device/initiate', request)).json()
    },
  })
  return <code>{data?.userCode}</code>
}
