/*
 * Lets people sign in with Google or Apple. The state of the app machine decides what stands in
 * the middle: the provider buttons with the last problem above them, or the card of a sign-in that
 * is going on in the browser. Buttons only send events, and the machine answers with a new state
 * or context, from which the screen is drawn again. Web pages are opened through the shell in the
 * background, so drawing never waits for them.
 */
import { useNavigate } from '@tanstack/react-router'
import { CircleAlert } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { textOrNull } from '../../../common/checks'
import { invokeShellOpenUrl } from '../../client/ipcClient'
import { inBackground } from '../../client/logging'
import { Alert, AlertAction, AlertDescription } from '../../kit/content/Alert'
import { Button } from '../../kit/controls/Button'
import { recall } from '../../kit/remember'
import { API_BASE } from '../../online/service'
import { AppMachineContext, KNOWS_USER_KEY, type LoginProblem } from '../appMachine'
import { DeviceLoginCard } from './DeviceLoginCard'
import { AppleMark, GoogleMark } from './ProviderMarks'
import { StartHint, StartScreen, StartTitle, useNextPart } from './StartScreen'
import { useScreenState } from './useScreenState'

export function LoginScreen() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const isWaiting = useScreenState((state) => state.matches({ login: 'deviceFlow' }))
  useNextPart(isWaiting)
  // Read once, when the screen appears, so the greeting can't change under the reader if the
  // stored value is written meanwhile. Anything but the text "true" counts as not known.
  const [knowsUser] = useState(() => recall(KNOWS_USER_KEY, textOrNull) === 'true')
  // Whoever signs in next begins at the overview, not where the last user was.
  useEffect(() => {
    navigate({ to: '/', replace: true })
  }, [navigate])
  return (
    <StartScreen>
      <StartTitle>{t(knowsUser ? 'auth.welcomeBack' : 'auth.hello')}</StartTitle>
      <StartHint>{t('auth.welcomeSubtitle')}</StartHint>
      <div className="mt-8 grid w-full max-w-80 gap-3">
        {isWaiting ? <RunningLogin /> : <ProviderButtons />}
      </div>
      <LegalLinks />
    </StartScreen>
  )
}

function ProviderButtons() {
  const { t } = useTranslation()
  const { send } = AppMachineContext.useActorRef()
  return (
    <>
      <ProblemLine />
      <Button
        size="xl"
        variant="outline"
        onClick={() => send({ type: 'START_LOGIN', method: 'google' })}
      >
        <GoogleMark />
        {t('auth.googleLogin')}
      </Button>
      <Button
        size="xl"
        variant="outline"
        onClick={() => send({ type: 'START_LOGIN', method: 'apple' })}
      >
        <AppleMark />
        {t('auth.appleLogin')}
      </Button>
    </>
  )
}

/**
 * Problem and retry are separate values in the context: the button needs both, since without a
 * problem nothing is drawn at all.
 */
function ProblemLine() {
  const { t } = useTranslation()
  const { send } = AppMachineContext.useActorRef()
  const problem = useScreenState(({ context }) => context.loginProblem)
  const canRetry = useScreenState(({ context }) => context.canRetrySession)
  if (!problem) return null
  // The record type demands a text for each kind of problem, so a new kind doesn't compile until
  // it has one.
  const texts: Record<LoginProblem, string> = {
    unreachable: t('settings.linkDeviceNetwork'),
    failed: t('auth.loginError'),
    ended: t('auth.sessionEnded'),
  }
  // A session that has ended is news and not a mistake, so it gets the milder look.
  return (
    <Alert variant={problem === 'ended' ? 'info' : 'error'}>
      <CircleAlert />
      <AlertDescription>{texts[problem]}</AlertDescription>
      {canRetry && (
        <AlertAction>
          <Button size="sm" variant="outline" onClick={() => send({ type: 'RETRY_SESSION' })}>
            {t('assets.retry')}
          </Button>
        </AlertAction>
      )}
    </Alert>
  )
}

function RunningLogin() {
  const { t } = useTranslation()
  const { send } = AppMachineContext.useActorRef()
  // Null until the service has given out a code. The card then shows that it waits, and reopening
  // does nothing as there is no address yet.
  const deviceLogin = useScreenState(({ context }) => context.deviceLogin)
  const method = useScreenState(({ context }) => context.loginMethod)
  // The offer to try again appears below the card and doesn't replace it, so the code shown can
  // still be used.
  const canRetry = useScreenState((state) =>
    state.matches({ login: { deviceFlow: { polling: 'retryAvailable' } } }),
  )
  // The order matters: the running attempt is cancelled first, which withdraws its code, and only
  // then does a new one start. It asks the provider chosen before, or Google if none is known.
  const retry = () => {
    send({ type: 'CANCEL_LOGIN' })
    send({ type: 'START_LOGIN', method: method ?? 'google' })
  }
  return (
    <>
      <DeviceLoginCard
        deviceLogin={deviceLogin}
        onCancel={() => send({ type: 'CANCEL_LOGIN' })}
        onReopen={() =>
          deviceLogin && inBackground(invokeShellOpenUrl(deviceLogin.verificationUrl))
        }
      />
      {canRetry && (
        <div className="mt-2 grid justify-items-start gap-3 border-t pt-4 text-muted-foreground text-sm">
          {t('auth.retryHint')}
          <Button size="sm" variant="outline" onClick={retry}>
            {t('auth.retryLogin')}
          </Button>
        </div>
      )}
    </>
  )
}

function LegalLinks() {
  const { t } = useTranslation()
  // A plain function and not a component, called while drawing. The page is appended to the base
  // address of the service, so "terms" opens the path /terms there.
  const link = (label: string, page: string) => (
    <button
      type="button"
      className="focus-ring rounded-sm underline underline-offset-4 hover:text-foreground"
      onClick={() => inBackground(invokeShellOpenUrl(`${API_BASE}/${page}`))}
    >
      {label}
    </button>
  )
  return (
    <p className="mt-10 flex gap-2 text-muted-foreground text-sm">
      {link(t('auth.terms'), 'terms')}
      <span aria-hidden>·</span>
      {link(t('auth.privacy'), 'privacy')}
    </p>
  )
}
