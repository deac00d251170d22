import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { isVideoPoolKey, POOL_KEYS } from '../../../../common/videos'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { CanvasWarning, NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { Button } from '../../../kit/controls/Button'
import { Label } from '../../../kit/controls/Label'
import { NumberStepper } from '../../../kit/controls/NumberStepper'
import { Switch } from '../../../kit/controls/Switch'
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
      <NodeCard className="gap-3 p-4">
        <Output />
      </NodeCard>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}

function Output() {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const pools = useMediaPool((context) => context.pools)
  const isProbing = unprobedItems(pools).length > 0
  const max = useBatch(({ context }) => context.maxOutputCount)
  const estimateFailed = useBatch(({ context }) => context.estimateFailed)
  const { hasTried } = useVideoWorkflow()
  const leadTo = useLeadTo()

  const clips = selectEstimatable(pools)
  const missing = missingFiles(t, pools, clips)
  if (missing === null && max) return <GenerateControls max={max} />

  function showMissing() {
    hasTried.set(true)
    const needed = hasAnyAudio(pools) ? POOL_KEYS : POOL_KEYS.filter(isVideoPoolKey)
    leadTo(needed.find((key) => clips[key].length === 0) ?? 'vOpen')
  }

  return (
    <>
      {missing !== null && !isProbing ? (
        <p className="text-muted-foreground text-sm">{missing}</p>
      ) : max === null || isProbing ? (
        <p className="text-muted-foreground text-sm">{t('review.estimating')}</p>
      ) : estimateFailed ? (
        <CanvasWarning>
          <p>{t('review.estimateFailed')}</p>
          <p>{texts.triesAgain}</p>
        </CanvasWarning>
      ) : (
        <LimitReasonNotice />
      )}
      <Button disabled={missing === null || isProbing} onClick={showMissing}>
        {t('output.createButton')}
      </Button>
    </>
  )
}

/** Without voice-overs, the clips' own sound is all that there is to hear. */
function SoundSwitch() {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const { batchRef } = useVideoWorkflow()
  const id = useId()
  const hasVoice = useMediaPool(({ pools }) => hasAnyAudio(pools))
  const keepAudio = useBatch(({ context }) => context.settings.keepAudio)
  if (hasVoice) return null
  return (
    <Label className="min-h-14 justify-between gap-3 rounded-lg bg-muted px-3 py-2">
      <span className="grid gap-1">
        <span id={id}>{t('import.keepAudio')}</span>
        {!keepAudio && (
          <span id={`${id}-loss`} className="font-normal text-muted-foreground text-xs">
            {texts.silent}
          </span>
        )}
      </span>
      <Switch
        aria-labelledby={id}
        aria-describedby={keepAudio ? undefined : `${id}-loss`}
        checked={keepAudio}
        onCheckedChange={(keepAudio) => batchRef.send({ type: 'SET', change: { keepAudio } })}
      />
    </Label>
  )
}

function GenerateControls({ max }: { max: number }) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const { batchRef, arrivals } = useVideoWorkflow()
  const wanted = useBatch(({ context }) => context.count)
  const newCount = useBatch(({ context }) => context.newOutputCount)
  const isEstimating = useBatch((batch) => batch.matches({ estimate: 'estimating' }))
  const busy = useBatch(isBusy)
  const isComplete = useBatch((batch) => batch.matches({ run: 'complete' }))
  const leadTo = useLeadTo()
  const count = Math.max(1, Math.min(wanted, max))

  function generate() {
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
      <LimitReasonNotice />
      {count > newCount && !busy && !isEstimating && (
        <p className="text-sm text-warning-foreground">{texts.repeats(count - newCount)}</p>
      )}
      <SoundSwitch />
      <Button
        variant={isComplete ? 'outline' : 'default'}
        disabled={busy || isEstimating}
        onClick={generate}
      >
        {t('review.generateCount', { count })}
      </Button>
    </>
  )
}
