/*
 * Puts buttons into the top bar for switching language, switching between light and dark, and
 * quitting. The language goes as an event to the application's machine and the theme through the
 * theme hook, so neither is kept in state here. Quitting goes through a confirmation first.
 */
import { Moon, Power, Sun } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { AppMachineContext } from '../../app/appMachine'
import { invokeAppQuit } from '../../app/client/ipcClient'
import { LANGUAGE_OPTIONS } from '../../i18n/i18n'
import { Button } from '../../kit/controls/Button'
import { IconAction } from '../../kit/controls/IconAction'
import { TopbarPortal } from '../../kit/layout/TopbarPortal'
import { Confirmation } from '../../kit/overlays/Confirmation'
import { useTheme } from '../../kit/theme'

/** Language, theme and quitting, until there is a settings screen. */
export function AppActions() {
  const { t, i18n } = useTranslation()
  const app = AppMachineContext.useActorRef()
  const { setTheme } = useTheme()
  // Goes by the class on the root element at the time of the click: with "dark" there it sets
  // "light", without it "dark".
  const switchTheme = () =>
    setTheme(document.documentElement.classList.contains('dark') ? 'light' : 'dark')
  // Only the first option that isn't the current language is offered, under its own label. With no
  // other option, the button is left out.
  const other = LANGUAGE_OPTIONS.find(({ code }) => code !== i18n.language)
  return (
    <TopbarPortal>
      {other && (
        <Button
          variant="ghost"
          lang={other.code}
          onClick={() => app.send({ type: 'SELECT_LANGUAGE', language: other.code })}
        >
          {other.label}
        </Button>
      )}
      <IconAction label={t('settings.theme')} onClick={switchTheme}>
        <Sun className="not-dark:hidden" />
        <Moon className="dark:hidden" />
      </IconAction>
      <Quit />
    </TopbarPortal>
  )
}

/**
 * The icon only opens the question. The application is told to quit by the button inside it, so
 * closing the question in another way changes nothing.
 */
function Quit() {
  const { t } = useTranslation()
  const [asking, setAsking] = useState(false)
  return (
    <>
      <IconAction label={t('settings.quit')} onClick={() => setAsking(true)}>
        <Power />
      </IconAction>
      <Confirmation
        open={asking}
        onOpenChange={setAsking}
        title={t('settings.quitConfirmTitle')}
        description={t('settings.quitConfirmMessage')}
        cancel={t('settings.quitConfirmCancel')}
      >
        <Button variant="destructive" onClick={() => invokeAppQuit()}>
          {t('settings.quitConfirm')}
        </Button>
      </Confirmation>
    </>
  )
}
