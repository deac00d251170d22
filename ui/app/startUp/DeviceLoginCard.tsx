import { ExternalLink, LoaderCircle } from 'lucide-react'
import { type ReactNode, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { formatLinkCode } from '../../../common/account'
import { Button } from '../../kit/controls/Button'
import { CopyAction } from '../../kit/controls/CopyButton'
import { Spinner } from '../../kit/controls/Spinner'
import type { DeviceLogin } from '../../online/deviceSignIn'

interface DeviceLoginCardProps {
  /** Null while the service is still asked for a code. */
  deviceLogin: DeviceLogin | null
  onCancel(): void
  onReopen(): void
}

/** A sign-in that goes on in the browser. */
export function DeviceLoginCard({ deviceLogin, onCancel, onReopen }: DeviceLoginCardProps) {
  const { t } = useTranslation()
  if (!deviceLogin) {
    return (
      <>
        <WaitingLine label={t('auth.openingBrowser')} spinner={<Spinner />} />
        <Button size="sm" variant="outline" className="justify-self-start" onClick={onCancel}>
          {t('auth.cancelLogin')}
        </Button>
      </>
    )
  }
  return (
    <>
      {deviceLogin.userCode && <UserCode code={deviceLogin.userCode} />}
      <Button size="xl" onClick={onReopen}>
        <ExternalLink />
        {t('auth.openLoginPage')}
      </Button>
      <Button size="xl" variant="outline" onClick={onCancel}>
        {t('auth.cancelLogin')}
      </Button>
      <WaitingLine label={t('auth.waitingLogin')} spinner={<SlowSpinner />} />
    </>
  )
}

/** Large, as it is typed on another computer. */
function UserCode({ code }: { code: string }) {
  const { t } = useTranslation()
  return (
    <div className="mb-2">
      <p id="user-code" className="text-muted-foreground text-sm">
        {t('auth.deviceCodeLabel')}
      </p>
      <div className="flex items-center gap-3">
        <output
          aria-labelledby="user-code"
          className="display-title select-text whitespace-nowrap font-sans text-[56px] tabular-nums"
        >
          {formatLinkCode(code)}
        </output>
        <CopyAction text={code} label={t('auth.copyCode')} />
      </div>
    </div>
  )
}

const WaitingLine = ({ label, spinner }: { label: string; spinner: ReactNode }) => (
  <p className="flex items-center gap-2 text-muted-foreground text-sm [&_svg]:size-4 [&_svg]:shrink-0">
    {spinner}
    {label}
  </p>
)

/**
 * For waits of many minutes. It turns a step a second, since a smooth turn keeps a whole processor core
 * busy where there is no graphics card.
 */
function SlowSpinner() {
  const [steps, setSteps] = useState(0)
  useEffect(() => {
    const timer = setInterval(() => setSteps((before) => before + 1), 1000)
    return () => clearInterval(timer)
  }, [])
  return <LoaderCircle aria-hidden style={{ rotate: `${steps * 45}deg` }} />
}
