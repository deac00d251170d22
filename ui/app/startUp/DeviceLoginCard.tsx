import { Check, Copy, ExternalLink } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { IconAction } from '../../kit/controls/IconAction'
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
        <WaitingLine label={t('auth.openingBrowser')} />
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
      <WaitingLine label={t('auth.waitingLogin')} />
    </>
  )
}

/** Large, as it is typed on another computer, and in letters that tell O from 0. */
function UserCode({ code }: { code: string }) {
  const { t } = useTranslation()
  const [isCopied, setCopied] = useState(false)
  const copy = async () => {
    await navigator.clipboard.writeText(code)
    setCopied(true)
  }
  return (
    <div className="mb-2">
      <p id="user-code" className="text-muted-foreground text-sm">
        {t('auth.deviceCodeLabel')}
      </p>
      <div className="flex items-center gap-3">
        <output
          aria-labelledby="user-code"
          className="select-text whitespace-nowrap font-bold font-mono text-[56px] leading-tight tracking-tight"
        >
          {code.slice(0, 3)}-{code.slice(3)}
        </output>
        <IconAction label={t('auth.copyCode')} onClick={copy}>
          {isCopied ? <Check /> : <Copy />}
        </IconAction>
      </div>
    </div>
  )
}

export const WaitingLine = ({ label }: { label: string }) => (
  <p className="flex items-center gap-2 text-muted-foreground text-sm">
    <Spinner className="size-4 shrink-0" />
    {label}
  </p>
)
