/*
 * Draws the canvas step in which a number of videos is chosen and their making is started. Two
 * sources decide what it shows: the media pools say whether files are missing or still being
 * probed, and the batch says how many videos are possible. While the maximum is unknown or zero,
 * or files are missing, a single button stands here that leads to the gap. Once there is a maximum
 * and nothing is missing, the stepper and the generate button take its place and send their events
 * to the batch.
 */
import { useTranslation } from 'react-i18next'
import { isVideoPoolKey, POOL_KEYS } from '../../../../common/videos'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { CanvasWarning, NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { Button } from '../../../kit/controls/Button'
import { NumberStepper } from '../../../kit/controls/NumberStepper'
import { useStepTexts } from '../../../project/useStepTexts'
import { selectEstimatable, unprobedItems } from '../work/pools'
import { LimitReasonNotice } from './LimitReasonNotice'
import { hasAnyAudio, missingFiles } from './limitReason'
import { useLeadTo } from './useLeadTo'
import { isBusy, useBatch, useMediaPool, useVideoWorkflow } from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

/** How many videos there are to be, and the button that makes them. */
export function OutputNode() {
  const { t } = useTranslation()
  return (
    <NodeFrame label={t('workflow.outputTitle')} step={useStepTexts('workflow.step3')}>
      <TargetHandle position="top" />
      <NodeCard className="gap-3 p-4 low-canvas:gap-2 low-canvas:py-3">
        <Output />
      </NodeCard>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}

function Output() {
  const { t } = useTranslation()
  const pools = useMediaPool((context) => context.pools)
  // One unprobed item in whichever pool is enough to hold the button back, as the clips that count
  // are not settled yet.
  const isProbing = unprobedItems(pools).length > 0
  const max = useBatch(({ context }) => context.maxOutputCount)
  const estimateFailed = useBatch(({ context }) => context.estimateFailed)
  const { hasTried } = useVideoWorkflow()
  const leadTo = useLeadTo()

  const clips = selectEstimatable(pools)
  const missing = missingFiles(t, pools, clips)
  // Both null (no estimate yet) and 0 (nothing can be made) fail this test and go on below, so
  // GenerateControls gets neither of them.
  if (missing === null && max) return <GenerateControls max={max} />

  // Remembers the attempt, which turns the hints of empty pools into warnings, and then leads to
  // the first pool in need.
  function showMissing() {
    hasTried.set(true)
    // Voice-overs may be left out altogether, but one in a single pool makes all audio pools
    // needed.
    const needed = hasAnyAudio(pools) ? POOL_KEYS : POOL_KEYS.filter(isVideoPoolKey)
    // The search goes through the estimatable clips and not the raw pools, so a pool whose items
    // are all left out there counts as empty.
    leadTo(needed.find((key) => clips[key].length === 0) ?? 'vOpen')
  }

  // With nothing missing and max at 0 this is false: the button stays disabled and a notice tells
  // why.
  const isEstimating = isProbing || (missing === null && max === null)
  return (
    <>
      {(isEstimating || missing !== null) && (
        <p className="text-muted-foreground text-sm">
          {isEstimating ? t('review.estimating') : missing}
        </p>
      )}
      <Button disabled={isEstimating || missing === null} onClick={showMissing}>
        {t('output.createButton')}
      </Button>
      {!isEstimating &&
        missing === null &&
        (estimateFailed ? <EstimateFailed /> : <LimitReasonNotice />)}
    </>
  )
}

function EstimateFailed() {
  const { t } = useTranslation()
  return (
    <CanvasWarning>
      <p>{t('review.estimateFailed')}</p>
      <p>{useVideoWorkflowTexts().triesAgain}</p>
    </CanvasWarning>
  )
}

function GenerateControls({ max }: { max: number }) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const { batchRef, arrivals } = useVideoWorkflow()
  const wanted = useBatch(({ context }) => context.count)
  // Where the count is above this, the rest are announced as repeats: a count of 10 with 6 new
  // ones gives repeats(4).
  const newCount = useBatch(({ context }) => context.newOutputCount)
  const isEstimating = useBatch((batch) => batch.matches({ estimate: 'estimating' }))
  const busy = useBatch(isBusy)
  const isComplete = useBatch((batch) => batch.matches({ run: 'complete' }))
  const leadTo = useLeadTo()
  // The wanted number may lie above a maximum that has since shrunk. Wanted 10 with a max of 4
  // gives 4, and wanted 0 gives 1.
  const count = Math.max(1, Math.min(wanted, max))

  function generate() {
    // Forgets which pools had arrivals, so a pool list that mounts after this keeps its place
    // instead of scrolling to its end.
    arrivals.set(new Map())
    batchRef.send({ type: 'GENERATE', count })
    leadTo('results')
  }

  return (
    <>
      <div className="flex items-center gap-3">
        <NumberStepper
          aria-label={t('review.generateDialogTitle')}
          value={wanted}
          onChange={(value) => batchRef.send({ type: 'SET', change: { count: Math.round(value) } })}
          min={1}
          max={max}
        />
        <span className="text-muted-foreground text-sm">
          {busy
            ? texts.seeResults
            : isEstimating
              ? t('review.estimating')
              : t('review.maxCount', { max })}
        </span>
      </div>
      <Button
        variant={isComplete ? 'outline' : 'default'}
        disabled={busy || isEstimating}
        onClick={generate}
      >
        {t('review.generateCount', { count })}
      </Button>
      {count > newCount && !busy && !isEstimating && (
        <p className="text-sm text-warning-foreground">{texts.repeats(count - newCount)}</p>
      )}
      <LimitReasonNotice />
    </>
  )
}
