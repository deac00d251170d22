import type { ParseKeys } from 'i18next'
import { CircleCheck, CircleDashed, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { Alert, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { Button } from '../../../kit/controls/Button'
import { Progress } from '../../../kit/controls/Progress'
import { Spinner } from '../../../kit/controls/Spinner'
import { useFileProblemText } from '../../../media/fileProblems'
import { MediaPreviewDialog } from '../../../media/MediaPreviewDialog'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { NEXT_STEP_COLORS } from '../../../project/nextStep/NextStepNode'
import type { BatchOutput } from '../batchOutputs'
import { type MessageDescriptor, videosDir } from '../batchSteps'
import { countFaulty } from '../pools'
import { BatchOutputRow } from './BatchOutputRow'
import { RESULTS_COLOR } from './colors'
import { useLeadTo } from './useLeadTo'
import { useProgress } from './useProgress'
import {
  isBusy,
  isPreparing,
  isRendering,
  useBatch,
  useMediaPool,
  useShownOutputs,
  useVideoWorkflow,
} from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

/** How the batch goes, and what it has made. */
export function ResultsNode() {
  const { t } = useTranslation()
  const outputs = useShownOutputs()
  const busy = useBatch(isBusy)
  const isIdle = useBatch((batch) => batch.matches({ run: 'idle' }))
  const error = useBatch(({ context }) => context.batchError)
  return (
    <NodeFrame color={RESULTS_COLOR} label={t('workflow.resultsTitle')} className="w-[360px]">
      <TargetHandle position="left" />
      <Announcement />
      <NodeCard className={`gap-3 p-4 ${outputs.length > 0 ? 'h-[448px]' : 'min-h-52'}`}>
        {(busy || error) && <Phases />}
        {isIdle && outputs.length === 0 && (
          <p className="m-auto text-center text-muted-foreground text-sm">
            {t('workflow.resultsEmpty')}
          </p>
        )}
        {error && <Problem error={error} />}
        <CancelledNotice />
        {outputs.length > 0 && <Outputs outputs={outputs} />}
        {busy && <PhaseProgress />}
        {!busy && !isIdle && <NewBatchButton />}
      </NodeCard>
      <ColoredSourceHandle position="right" stroke={NEXT_STEP_COLORS.stroke} />
    </NodeFrame>
  )
}

/** Tells a screen reader of each phase, and not of each step in it. */
function Announcement() {
  const { t } = useTranslation()
  const made = useShownOutputs().length
  const phase = useBatch((batch) => {
    if (isPreparing(batch)) return 'processing.normalizing'
    if (batch.context.cancelRequested && isRendering(batch)) return 'processing.cancelling'
    if (isRendering(batch)) return 'workflow.phaseRender'
    return batch.matches({ run: 'complete' }) ? 'output.title' : null
  })
  return (
    <p role="status" className="sr-only">
      {phase && t(phase, { count: made })}
    </p>
  )
}

/** These say themselves what the clips lack. */
const SAY_WHAT_IS_MISSING: ParseKeys[] = ['batchError.noCombinations', 'batchError.missingAudio']

/** What went wrong, and what the user can do about it. */
function Problem({ error: { key, params, problem } }: { error: MessageDescriptor }) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const problemText = useFileProblemText()
  const faulty = useMediaPool(({ pools }) => countFaulty(pools))
  const remedy = key === 'batchError.partialFail' ? texts.makeMore : texts.tryAgain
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

function Phases() {
  const { t } = useTranslation()
  const preparing = useBatch(isPreparing)
  const rendering = useBatch(isRendering)
  const complete = useBatch((batch) => batch.matches({ run: 'complete' }))
  return (
    <ol className="grid gap-1.5">
      <PhaseRow state={preparing ? 'active' : rendering || complete ? 'done' : 'pending'}>
        {t('workflow.phaseNormalize')}
      </PhaseRow>
      <PhaseRow state={rendering ? 'active' : complete ? 'done' : 'pending'}>
        {t('workflow.phaseRender')}
      </PhaseRow>
    </ol>
  )
}

const PHASE_ICONS = {
  done: <CircleCheck className="size-4 text-success" />,
  active: <Spinner className="size-4" />,
  pending: <CircleDashed className="size-4 opacity-50" />,
}

const PhaseRow = (props: { state: keyof typeof PHASE_ICONS; children: string }) => (
  <li
    aria-current={props.state === 'active' ? 'step' : undefined}
    className={`flex items-center gap-2 text-sm ${props.state === 'pending' ? 'text-muted-foreground' : ''}`}
  >
    {PHASE_ICONS[props.state]}
    {props.children}
  </li>
)

function CancelledNotice() {
  const { t } = useTranslation()
  const made = useBatch((batch) =>
    batch.matches({ run: 'cancelled' }) ? batch.context.completedCount : null,
  )
  return made !== null && <p className="text-sm">{t('progress.cancelled', { count: made })}</p>
}

function Outputs({ outputs }: { outputs: BatchOutput[] }) {
  const { t } = useTranslation()
  const { dir } = useVideoWorkflow()
  const [previewed, setPreviewed] = useState<BatchOutput | null>(null)
  return (
    <>
      <div className="flex items-center justify-between gap-2">
        <h3 className="font-medium text-sm">{t('output.title', { count: outputs.length })}</h3>
        <OpenFolderButton path={videosDir(dir)} variant="ghost" />
      </div>
      <ul className={`-mx-1 grid min-h-0 grow grid-cols-1 content-start gap-2 px-1 ${CANVAS_LIST}`}>
        {outputs.map((output) => (
          <BatchOutputRow key={output.id} output={output} onPreview={setPreviewed} />
        ))}
      </ul>
      <MediaPreviewDialog file={previewed} onClose={() => setPreviewed(null)} />
    </>
  )
}

/** How far the batch is, and the way to end it. */
function PhaseProgress() {
  const { t } = useTranslation()
  const { batchRef } = useVideoWorkflow()
  const preparing = useBatch(isPreparing)
  const isCancelling = useBatch(({ context }) => context.cancelRequested)
  const { label, percent } = useProgress()
  const leadTo = useLeadTo()
  return (
    <div className="mt-auto grid gap-3">
      <div className="grid gap-1.5">
        <div className="flex justify-between gap-2 text-sm">
          <span className="truncate">{label}</span>
          <span className="text-muted-foreground tabular-nums">{Math.round(percent)}%</span>
        </div>
        <Progress value={percent} aria-label={label} />
        {preparing && (
          <p className="text-muted-foreground text-xs">{t('processing.normalizingHint')}</p>
        )}
      </div>
      <Button
        variant="destructive"
        size="sm"
        disabled={isCancelling}
        onClick={() => {
          batchRef.send({ type: 'CANCEL_BATCH' })
          leadTo('results')
        }}
      >
        {t(isCancelling ? 'processing.cancelling' : 'processing.cancelGeneration')}
      </Button>
    </div>
  )
}

function NewBatchButton() {
  const { t } = useTranslation()
  const { batchRef } = useVideoWorkflow()
  const leadTo = useLeadTo()
  return (
    <Button
      size="sm"
      variant="outline"
      className="mt-auto self-end"
      onClick={() => {
        batchRef.send({ type: 'RESET' })
        leadTo('output')
      }}
    >
      {t('processing.newBatch')}
    </Button>
  )
}
