/*
 * Fills the window when the application already runs elsewhere. The kind of waiting picks both the
 * texts and what the button asks for: "busy" asks the other page to stop its work, any other kind
 * just to hand over.
 */
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { hideSplash } from './hideSplash'
import { loadAgain, type Waiting } from './pageTurn'
import { StartFan, StartHint, StartScreen, StartTitle } from './StartScreen'

/** The application is open in another tab or browser, and can go on here instead. */
export function OtherPageScreen({ waiting }: { waiting: Waiting }) {
  const { t } = useTranslation()
  // An effect may return nothing but a cleanup function, so void drops whatever the call returns.
  useEffect(() => void hideSplash(), [])
  return (
    <div className="fan-stage">
      <StartFan leaving={false} />
      <div className="relative h-full">
        <StartScreen>
          <StartTitle>{t(`otherPage.${waiting}.title`)}</StartTitle>
          <StartHint>{t(`otherPage.${waiting}.hint`)}</StartHint>
          <Button
            size="xl"
            className="mt-8"
            onClick={() => loadAgain(waiting === 'busy' ? 'stopWork' : 'takeOver')}
          >
            {t(`otherPage.${waiting}.goOn`)}
          </Button>
        </StartScreen>
      </div>
    </div>
  )
}
