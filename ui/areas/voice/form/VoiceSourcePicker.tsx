/*
 * Lists the voices to choose from: the service's samples, which a hook loads, and the user's own,
 * which are in the flow's state. Both pickers share the frame, the list and the line that offers
 * another try. They hold no selection: a press goes to the flow, and the marked card follows from
 * the ids in the clone source.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { cn } from '../../../kit/cn'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { useVoiceFlow } from '../work/voiceFlow'
import { ownVoice } from '../work/voiceSource'
import { UserVoiceCard } from './UserVoiceCard'
import { useSampleVoices } from './useSampleVoices'
import { AddVoiceCard, TemplateVoiceCard } from './VoiceChoiceCard'

/** The service's own voices. */
export function TemplateVoicePicker() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const { status, templates, reload } = useSampleVoices()
  // The list depends only on there being templates, not on the status. The line for an empty list
  // also asks for 'ready', so that a list still loading or one that failed is not reported as
  // having no voices.
  return (
    <VoiceSourcePicker hint={t('voice.clone.templatesHintOnly')}>
      {templates.length > 0 && (
        <VoiceList className="sm:grid-cols-2">
          {templates.map((template) => (
            <TemplateVoiceCard
              key={template.id}
              template={template}
              isSelected={template.id === state.settings.cloneSource.templateId}
              disabled={state.isLocked}
              onSelect={() =>
                actions.handleVoiceChoice({ templateId: template.id, templateName: template.name })
              }
            />
          ))}
        </VoiceList>
      )}
      {status === 'loading' && (
        <Line>
          <Spinner className="size-4" />
          {t('voice.clone.templatesLoading')}
        </Line>
      )}
      {status === 'error' && (
        <NotLoaded text={t('voice.clone.templatesLoadFailed')} onReload={() => reload()} />
      )}
      {status === 'ready' && templates.length === 0 && (
        <Line>{t('voice.clone.templatesEmpty')}</Line>
      )}
    </VoiceSourcePicker>
  )
}

/** The voices that the user keeps, and the way to another one. */
export function UserVoicePicker() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const { voices, isLocked } = state
  // The tile for a new voice is drawn even when there are no voices or they could not be loaded.
  // Choosing a voice sets a whole clone source made by `ownVoice`, while a sample passes just its
  // id and name to `handleVoiceChoice`.
  return (
    <VoiceSourcePicker hint={t('voice.clone.mineHint')}>
      {voices.length > 0 && (
        <VoiceList>
          {voices.map((voice) => (
            <UserVoiceCard
              key={voice.id}
              voice={voice}
              isSelected={voice.id === state.settings.cloneSource.userVoiceId}
              disabled={isLocked}
              onSelect={() => actions.handleSettingsChange({ cloneSource: ownVoice(voice) })}
              onRename={(name) => actions.handleRenameVoice(voice, name)}
              onRemove={() => actions.handleRemoveVoice(voice)}
            />
          ))}
        </VoiceList>
      )}
      {state.areVoicesMissing && (
        <NotLoaded text={t('voice.clone.mineLoadFailed')} onReload={actions.handleReloadVoices} />
      )}
      <AddVoiceCard disabled={isLocked} onAdd={actions.handleAddVoice} />
    </VoiceSourcePicker>
  )
}

/**
 * This and the other arrow components below are constants, yet may stand after the pickers, which
 * read them only when rendered.
 */
const VoiceSourcePicker = ({ hint, children }: { hint: string; children: ReactNode }) => (
  <div className="grid gap-3">
    <p className="text-muted-foreground text-sm">{hint}</p>
    {children}
  </div>
)

/**
 * The padding gives the cards room inside the edge, and the negative margin makes up for it, so
 * they still line up with the hint.
 */
const VoiceList = ({ className, children }: { className?: string; children: ReactNode }) => (
  <ul className={cn('-m-1 grid max-h-84 grid-cols-1 gap-2 p-1', CANVAS_LIST, className)}>
    {children}
  </ul>
)

/**
 * `text` comes already translated, as the two pickers name different things that failed; the
 * button's label is the same for both.
 */
function NotLoaded({ text, onReload }: { text: string; onReload(): void }) {
  const { t } = useTranslation()
  return (
    <Line className="text-destructive-foreground">
      {text}
      <Button variant="outline" size="sm" onClick={onReload}>
        {t('voice.clone.templatesRetry')}
      </Button>
    </Line>
  )
}

/**
 * A paragraph, so only inline content such as text, a spinner or a button belongs in it.
 */
const Line = ({ className, children }: { className?: string; children: ReactNode }) => (
  <p className={cn('flex min-h-8 items-center gap-2 text-muted-foreground text-sm', className)}>
    {children}
  </p>
)
