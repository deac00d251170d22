/*
 * Lays out the older form for a single voice, with its progress, result and history. The parts
 * take state and actions from the same voice flow, so they must be rendered inside its context.
 * Edits go out through handleSettingsChange and the order through handleSubmit; phase, result and
 * failure come back as state and decide which cards appear. Nothing about the voice itself is kept
 * in these components.
 */
import { ChevronDown, Clock, Sparkles, TriangleAlert } from 'lucide-react'
import { type CSSProperties, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { STEP_COLOR } from '../../../kit/canvas/workflowEdge'
import { Alert, AlertTitle } from '../../../kit/content/Alert'
import { Collapsible, CollapsiblePanel, CollapsibleTrigger } from '../../../kit/content/Collapsible'
import { BackButton } from '../../../kit/controls/BackButton'
import { Button } from '../../../kit/controls/Button'
import { Card } from '../../../kit/controls/Card'
import { Spinner } from '../../../kit/controls/Spinner'
import { SpeedCard } from '../form/SpeedCard'
import { TranscriptCard } from '../form/TranscriptCard'
import { VoiceSourceCard } from '../form/VoiceSourceCard'
import { voiceErrorText, voicePhaseLabel } from '../form/voiceTexts'
import { useVoiceFlow } from '../work/voiceFlow'
import { RealVoices } from '../workflow/RealVoices'
import { VoiceJobsTable } from './VoiceJobsTable'
import { VoiceResultCard } from './VoiceResultCard'

/** The text, the voice that reads it, and what has become of them. */
export function VoiceCreateView({ onBack }: { onBack(): void }) {
  const { t } = useTranslation()
  // The text and speed cards each pass only the field that changed, such as { speed }, and not the
  // whole settings.
  const { state, actions } = useVoiceFlow()
  // A result can stay on screen while the text is edited. The transcript counts as read only while
  // its text equals that of the result: adding a "!" ends it and removing it again restores it.
  // The text is disabled by isBusy, but the speed by isLocked.
  const { settings, isBusy, resultJob } = state
  // An empty or missing text means that there is no failure to show, and the alert is left out.
  const failure = voiceErrorText(state, t)
  return (
    <div className="grid grid-cols-1 gap-4" style={{ '--node-color': STEP_COLOR } as CSSProperties}>
      <BackButton onClick={onBack}>{t('voice.backToList')}</BackButton>
      <div className="grid grid-cols-1 items-start gap-4 lg:grid-cols-2 lg:grid-rows-[auto_auto_1fr]">
        <TranscriptCard
          className="min-h-56"
          text={settings.text}
          balance={state.balance}
          isRead={resultJob?.text === settings.text}
          disabled={isBusy}
          onChange={(text) => actions.handleSettingsChange({ text })}
        />
        <SpeedCard
          speed={settings.speed}
          disabled={state.isLocked}
          onChange={(speed) => actions.handleSettingsChange({ speed })}
        />
        <div className="lg:col-start-2 lg:row-span-3 lg:row-start-1">
          <VoiceSourceCard />
        </div>
        <div className="grid grid-cols-1 gap-4">
          <RealVoices />
          <Generate />
          {isBusy && (
            <Card role="status" className="flex-row items-center gap-2 p-4 text-sm">
              <Spinner className="size-4" />
              {voicePhaseLabel(state, t)}
            </Card>
          )}
          {resultJob && <VoiceResultCard job={resultJob} />}
          {failure && (
            <Alert variant="error">
              <TriangleAlert aria-hidden />
              <AlertTitle>{failure}</AlertTitle>
            </Alert>
          )}
        </div>
      </div>
      <History />
    </div>
  )
}

/** This screen has no numbered steps. */
const SOURCE_HINTS = {
  'voiceBatch.needVoice': 'voice.needVoice',
  'voiceBatch.needConfirm': 'voice.needConfirm',
  'voice.clone.refTextTooLong': 'voice.clone.refTextTooLong',
} as const

/**
 * Places the button together with the reason why it can't be used. The button obeys canGenerate
 * alone; the hint only explains and blocks nothing.
 */
function Generate() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const { isBusy, hasPending, sourceProblem, problem } = state
  // A pending voice comes first, so its hint hides any problem with the source. Otherwise the
  // problem is translated through the map, for instance from "voiceBatch.needVoice" to
  // "voice.needVoice". Without a problem there is no hint.
  const hint = hasPending ? 'voice.pendingBlock' : sourceProblem && SOURCE_HINTS[sourceProblem]
  // Links the button to the hint paragraph. That paragraph is rendered even when it is empty, and
  // hidden by CSS, so the reference has an element to point to. While a voice is being made it
  // stays empty, since the phase card speaks then.
  const hintId = useId()
  return (
    <div className="grid gap-2 text-center text-sm">
      <Button
        size="lg"
        disabled={!state.canGenerate}
        aria-describedby={hintId}
        onClick={actions.handleSubmit}
      >
        <Sparkles />
        {t('voice.generate')}
      </Button>
      {problem && (
        <p role="alert" className="text-destructive-foreground">
          {t(problem)}
        </p>
      )}
      <p id={hintId} className="text-muted-foreground empty:hidden">
        {!isBusy && hint && t(hint)}
      </p>
    </div>
  )
}

/** All voices of the project, for who doesn't want to leave the form. */
function History() {
  const { t } = useTranslation()
  // The title counts these jobs whatever their state, whereas the list page puts them through
  // countVoices.
  const { jobs } = useVoiceFlow().state
  // A project without voices gets no history at all, rather than the table's empty row. The hooks
  // stand above this return because they must run on each render.
  if (jobs.length === 0) return null
  return (
    <Collapsible>
      <CollapsibleTrigger className="group flex w-full items-center gap-2 rounded-lg px-2 py-2 text-sm">
        <Clock aria-hidden className="size-4 text-muted-foreground" />
        {t('voice.history.title', { num: jobs.length })}
        <ChevronDown
          aria-hidden
          className="ms-auto size-4 transition-transform group-data-panel-open:rotate-180"
        />
      </CollapsibleTrigger>
      <CollapsiblePanel>
        <VoiceJobsTable />
      </CollapsiblePanel>
    </Collapsible>
  )
}
