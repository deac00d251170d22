import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import type { UserVoice, VoiceTemplate } from '../../../../common/voice'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { cn } from '../../../kit/cn'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { UserVoiceCard } from './UserVoiceCard'
import { useSampleVoices } from './useSampleVoices'
import { AddVoiceCard, TemplateVoiceCard } from './VoiceChoiceCard'

interface TemplateVoicePickerProps {
  selectedId: string
  disabled: boolean
  onSelect(template: VoiceTemplate): void
}

/** The service's own voices. */
export function TemplateVoicePicker({ selectedId, disabled, onSelect }: TemplateVoicePickerProps) {
  const { t } = useTranslation()
  const { status, templates, reload } = useSampleVoices()
  return (
    <VoiceSourcePicker hint={t('voice.clone.templatesHintOnly')}>
      {templates.length > 0 && (
        <VoiceList className="sm:grid-cols-2">
          {templates.map((template) => (
            <TemplateVoiceCard
              key={template.id}
              template={template}
              isSelected={template.id === selectedId}
              disabled={disabled}
              onSelect={() => onSelect(template)}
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

interface UserVoicePickerProps {
  voices: UserVoice[]
  selectedId: string
  disabled: boolean
  onSelect(voice: UserVoice): void
  onAdd(): void
  /** Only where they could not be loaded. */
  onReload?(): void
  onRename(voice: UserVoice, name: string): void
  onRemove(voice: UserVoice): void
}

/** The voices that the user keeps, and the way to another one. */
export function UserVoicePicker(props: UserVoicePickerProps) {
  const { voices, selectedId, disabled, onSelect, onAdd, onReload, onRename, onRemove } = props
  const { t } = useTranslation()
  return (
    <VoiceSourcePicker hint={t('voice.clone.mineHint')}>
      {voices.length > 0 && (
        <VoiceList>
          {voices.map((voice) => (
            <UserVoiceCard
              key={voice.id}
              voice={voice}
              isSelected={voice.id === selectedId}
              disabled={disabled}
              onSelect={() => onSelect(voice)}
              onRename={(name) => onRename(voice, name)}
              onRemove={() => onRemove(voice)}
            />
          ))}
        </VoiceList>
      )}
      {onReload && <NotLoaded text={t('voice.clone.mineLoadFailed')} onReload={onReload} />}
      <AddVoiceCard disabled={disabled} onAdd={onAdd} />
    </VoiceSourcePicker>
  )
}

const VoiceSourcePicker = ({ hint, children }: { hint: string; children: ReactNode }) => (
  <div className="grid gap-3">
    <p className="text-muted-foreground text-sm">{hint}</p>
    {children}
  </div>
)

const VoiceList = ({ className, children }: { className?: string; children: ReactNode }) => (
  <ul className={cn('-m-1 grid max-h-84 grid-cols-1 gap-2 p-1', CANVAS_LIST, className)}>
    {children}
  </ul>
)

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

const Line = ({ className, children }: { className?: string; children: ReactNode }) => (
  <p className={cn('flex min-h-8 items-center gap-2 text-muted-foreground text-sm', className)}>
    {children}
  </p>
)
