/*
 * Leads through three steps: enter the code, confirm the computer found, and read that it is
 * signed in. LinkDevice holds the state and the three requests, while the step components just
 * show it and report back. The code typed by the user finds a device, and the device's own code is
 * then sent to allow or deny it. The step follows from the state: done comes first, then a device,
 * else the code field.
 */
import { useMutation } from '@tanstack/react-query'
import { Laptop } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { LinkedDeviceClaim } from '../../../../common/account'
import { Button } from '../../../kit/controls/Button'
import {
  Dialog,
  DialogHeader,
  DialogPopup,
  DialogTitle,
  DialogTrigger,
} from '../../../kit/overlays/Dialog'
import { authorizeDevice, claimDevice, denyDevice } from './devices'
import { LinkCodeStep, LinkConfirmStep, LinkDoneStep } from './linkDeviceSteps'

/** Signs another computer in, by the code that it shows. */
export function LinkDeviceDialog() {
  const { t } = useTranslation()
  // Counts openings but not closings. A first opening turns 0 into 1, and the new key discards the
  // old form; closing leaves the key alone, so the last step stays visible while the dialog fades.
  const [openings, setOpenings] = useState(0)
  return (
    <Dialog onOpenChange={(open) => open && setOpenings(openings + 1)}>
      <DialogTrigger render={<Button variant="outline" />}>
        <Laptop />
        {t('settings.linkDevice')}
      </DialogTrigger>
      <DialogPopup
        className="max-w-md"
        closeProps={{ 'aria-label': t('settings.linkDeviceClose') }}
      >
        {/* Each opening begins anew, also while the dialog still fades out. */}
        <LinkDevice key={openings} />
      </DialogPopup>
    </Dialog>
  )
}

function LinkDevice() {
  const { t } = useTranslation()
  const [code, setCode] = useState('')
  const [device, setDevice] = useState<LinkedDeviceClaim | null>(null)
  const [done, setDone] = useState(false)
  const [error, setError] = useState<string | null>(null)

  // Clearing the device is what leads back to the code field. Each edit of the code also passes
  // through here, with null as the error, so an old message goes once the user types.
  const returnToCode = (newCode: string, newError: string | null) => {
    setCode(newCode)
    setDevice(null)
    setError(newError)
  }
  // Leaves code and device untouched, so that after a failed connection the user stays on the same
  // step and can press the button again.
  const onError = () => setError(t('settings.linkDeviceNetwork'))
  const claim = useMutation({
    mutationFn: claimDevice,
    onSuccess: (result) => {
      if (result.status === 'claimed') setDevice(result.device)
      // The result 'claimed' maps to null, which clears a message from an earlier attempt before
      // the confirm step shows the same error state.
      setError(
        {
          claimed: null,
          used: t('settings.linkDeviceUsed'),
          invalid: t('settings.linkDeviceInvalid'),
        }[result.status],
      )
    },
    onError,
  })
  const allow = useMutation({
    mutationFn: authorizeDevice,
    // A false answer means that the request arrived but the computer no longer waits. The typed
    // code is kept and shown with the reason, unlike after a denial.
    onSuccess: (isAuthorized) =>
      isAuthorized ? setDone(true) : returnToCode(code, t('settings.linkDeviceExpired')),
    onError,
  })
  const deny = useMutation({
    mutationFn: denyDevice,
    // Ignores the boolean from denyDevice: whether the computer was denied now or had stopped
    // waiting, the user starts again with an empty field.
    onSuccess: () => returnToCode('', null),
    onError,
  })

  return (
    <>
      <DialogHeader>
        <DialogTitle>
          {done ? t('settings.linkDeviceDoneTitle') : t('settings.linkDeviceTitle')}
        </DialogTitle>
      </DialogHeader>
      {done ? (
        <LinkDoneStep />
      ) : device ? (
        <LinkConfirmStep
          deviceName={device.deviceName}
          error={error}
          isAllowing={allow.isPending}
          isDenying={deny.isPending}
          onAllow={() => allow.mutate(device.code)}
          onDeny={() => deny.mutate(device.code)}
        />
      ) : (
        <LinkCodeStep
          code={code}
          error={error}
          isClaiming={claim.isPending}
          onEdit={(newCode) => returnToCode(newCode, null)}
          onSubmit={() => claim.mutate(code)}
        />
      )}
    </>
  )
}
