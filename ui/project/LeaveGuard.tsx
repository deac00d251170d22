/*
 * Puts the pending `leaveQuestion` before the user and passes the choice back through its
 * `answer`: true goes on, false stays. The atom alone opens and closes the dialog, while a local
 * copy of the latest question supplies the words. Nothing is drawn until a first question comes.
 */
import { useAtom } from '@xstate/store-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../kit/controls/Button'
import { Confirmation } from '../kit/overlays/Confirmation'
import { useLeaveGuardTexts } from './leaveGuardTexts'
import { type Ending, leaveQuestion } from './mayEndWork'

/** Asks the user before something ends the work of the open project. */
export function LeaveGuard() {
  const { t } = useTranslation()
  const texts = useLeaveGuardTexts()
  const question = useAtom(leaveQuestion)
  // While the dialog fades out it still shows what was asked.
  const [shown, setShown] = useState(question)
  // React renders again at once when state is set here, and the comparison with `shown` keeps that
  // from going on forever.
  if (question && question !== shown) setShown(question)
  if (!shown) return null

  // Typed by `Ending`, so a new way of ending work doesn't compile without its wording.
  const wording: Record<Ending, { title: string; goOn: string }> = {
    otherProject: { title: texts.openTitle, goOn: texts.open },
    openAgain: { title: texts.openAgainTitle, goOn: texts.openAgain },
    signOut: { title: texts.signOutTitle, goOn: t('settings.logout') },
    sessionEnd: { title: texts.sessionEndTitle, goOn: texts.signInAgain },
    update: { title: texts.updateTitle, goOn: texts.update },
    quit: { title: t('settings.quitConfirmTitle'), goOn: t('settings.quitConfirm') },
  }
  const isQuit = shown.ending === 'quit'
  const { title, goOn } = wording[shown.ending]
  return (
    <Confirmation
      open={question !== null}
      onOpenChange={() => question?.answer(false)}
      title={title}
      description={shown.losses.map((loss) => t(loss)).join(' ')}
      cancel={t(isQuit ? 'settings.quitConfirmCancel' : 'leaveGuard.stay')}
      prefersCancel={!isQuit}
    >
      <Button variant={isQuit ? 'destructive' : 'outline'} onClick={() => question?.answer(true)}>
        {goOn}
      </Button>
    </Confirmation>
  )
}
