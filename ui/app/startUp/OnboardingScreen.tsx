/*
 * Greets people at the first start and lets them choose a language and then a theme. The step is
 * kept here and moves freely back and forth, while the chosen language lives in the app machine
 * and the theme is left to its own control. Finishing stores a mark and tells the machine to go
 * on.
 */
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { LanguageChoice, ThemeChoice } from '../../kit/controls/ChoiceCard'
import { remember } from '../../kit/remember'
import { AppMachineContext, ONBOARDING_COMPLETE_KEY } from '../appMachine'
import { StartHint, StartScreen, StartTitle, useNextPart } from './StartScreen'

export function OnboardingScreen() {
  const { t } = useTranslation()
  const { send } = AppMachineContext.useActorRef()
  // A choice goes to the machine as an event and comes back through this value, so the marked card
  // shows what the machine holds.
  const language = AppMachineContext.useSelector(({ context }) => context.selectedLanguage)
  const [step, setStep] = useState<0 | 1>(0)
  const titleId = useId()
  // Told of each change of step, as the heading of the screen stays the same while the part below
  // it is exchanged.
  useNextPart(step)
  const start = () => {
    // Stored before the event is sent, so the mark is already there when the machine moves on and
    // this screen goes away.
    remember(ONBOARDING_COMPLETE_KEY, 'true')
    send({ type: 'COMPLETE_ONBOARDING' })
  }
  return (
    <StartScreen>
      <StartTitle>{t('onboarding.welcome')}</StartTitle>
      <StartHint>{t('onboarding.subtitle')}</StartHint>
      <div aria-hidden className="mt-8 flex gap-1.5">
        {[0, 1].map((marker) => (
          <span
            key={marker}
            className={`h-1.5 w-8 rounded-full forced-colors:outline transition-colors duration-300 ${marker === step ? 'bg-primary' : 'bg-input/40'}`}
          />
        ))}
      </div>
      <h2 id={titleId} className="mt-4 mb-3 font-heading font-semibold text-lg">
        {step === 0 ? t('onboarding.chooseLanguage') : t('onboarding.chooseTheme')}
      </h2>
      {step === 0 ? (
        <>
          <LanguageChoice
            selected={language}
            onSelect={(chosen) => send({ type: 'SELECT_LANGUAGE', language: chosen })}
            className="grid max-w-96 grid-cols-2"
            aria-labelledby={titleId}
          />
          <Button size="xl" className="mt-6 w-full max-w-96" onClick={() => setStep(1)}>
            {t('onboarding.next')}
          </Button>
        </>
      ) : (
        <>
          <ThemeChoice className="grid max-w-96 grid-cols-3" aria-labelledby={titleId} />
          <div className="mt-6 grid max-w-96 grid-cols-2 gap-3">
            <Button size="xl" variant="outline" onClick={() => setStep(0)}>
              {t('onboarding.back')}
            </Button>
            <Button size="xl" onClick={start}>
              {t('onboarding.getStarted')}
            </Button>
          </div>
        </>
      )}
    </StartScreen>
  )
}
