/*
 * Starts posting and cancels it, and says why a start is not possible or did not work. A press
 * either starts at once or, while there are disputed videos, first opens a question whose answer
 * then goes to start. The cancel button is there only while work is busy. A reason for the
 * disabled button stands either around it or as a line below, depending on its isSeen.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { Button } from '../../../kit/controls/Button'
import { WhyDisabled } from '../../../kit/overlays/WhyDisabled'
import { useFileProblemText } from '../../../media/fileProblems'
import { useWork } from '../../../project/work'
import { tiktokWork, useTikTokWork } from '../work/tiktokWork'
import { KeptQuestion } from './KeptQuestion'
import { useWhyNoStart } from './useWhyNoStart'

/** More videos can be added at any time, and what is under way can be cancelled at any time. */
export function StartAndCancel({ onStart }: { onStart?(): void }) {
  const { t } = useTranslation()
  const [isAsking, setAsking] = useState(false)
  const { actions, isReady, blocker, busy, startProblem, disputed } = useTikTokWork()
  const { state } = useWork(tiktokWork)
  const why = useWhyNoStart()
  const fileProblemText = useFileProblemText()

  function cancel() {
    actions.cancelAll()
    toast.info(t('tiktok.uploader.takenBack'))
    // Focus has to move on, or it would be lost along with the button.
    focusNode('post') // the button goes once nothing is posted any more
  }
  // Without an answer from the question, asInForm is false.
  async function start(asInForm = false) {
    await actions.start({ asInForm })
    // Read from the store after the wait, because the startProblem from the hook above still
    // belongs to the render in which the button was pressed. With a problem, onStart is not
    // called.
    if (!state.get().startProblem) onStart?.()
  }

  // The click handler calls start without arguments, so that the click event is not taken for
  // asInForm.
  const button = (
    <Button
      className="w-full"
      loading={!isReady}
      disabled={blocker !== null}
      onClick={() => (disputed > 0 ? setAsking(true) : start())}
    >
      {t(busy ? 'tiktok.uploader.startMore' : 'tiktok.uploader.start')}
    </Button>
  )
  return (
    <>
      <div className="flex gap-2 *:first:flex-1">
        {why?.isSeen ? <WhyDisabled reason={why.text}>{button}</WhyDisabled> : button}
        {busy && (
          <Button variant="destructive-outline" onClick={cancel}>
            {t('tiktok.uploader.cancelAll')}
          </Button>
        )}
      </div>
      {startProblem && (
        <p role="alert" className="text-destructive-foreground">
          {fileProblemText(startProblem) ?? t('tiktok.uploader.startFailed')}
        </p>
      )}
      {why && !why.isSeen && <p className="text-warning-foreground text-xs">{why.text}</p>}
      <KeptQuestion count={disputed} open={isAsking} onOpenChange={setAsking} onAnswer={start} />
    </>
  )
}
