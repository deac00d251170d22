/*
 * Turns a batch error into an alert with a title and, where there is something to add, a line of
 * advice. The error's key picks the kind of advice, and the live pools supply the number of faulty
 * clips.
 */
import type { ParseKeys } from 'i18next'
import { TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { useFileProblemText } from '../../../media/fileProblems'
import type { MessageDescriptor } from '../work/batchSteps'
import { countFaulty } from '../work/pools'
import { useMediaPool } from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

/** These say themselves what the clips lack. */
const SAY_WHAT_IS_MISSING: ParseKeys[] = ['batchError.noCombinations', 'batchError.missingAudio']

/** What went wrong, and what the user can do about it. */
export function BatchProblem({ error: { key, params, problem } }: { error: MessageDescriptor }) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const problemText = useFileProblemText()
  // Counted from the pools as they are now, so the advice changes when the user replaces clips
  // while the alert is up.
  const faulty = useMediaPool(({ pools }) => countFaulty(pools))
  const remedy = key === 'batchError.partialFail' ? texts.makeMore : texts.tryAgain
  // With no faulty clips this is false and the alert has a title only. For other keys, a known
  // file problem goes before the general remedy.
  const description = SAY_WHAT_IS_MISSING.includes(key)
    ? faulty > 0 && texts.replaceFaulty(faulty)
    : (problemText(problem) ?? remedy)
  return (
    <Alert variant="error">
      <TriangleAlert aria-hidden />
      <AlertTitle>{t(key, params)}</AlertTitle>
      {description && <AlertDescription>{description}</AlertDescription>}
    </Alert>
  )
}
