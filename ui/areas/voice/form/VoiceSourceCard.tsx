import { AudioLines, Brush, type LucideIcon, Mic } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { UserVoice } from '../../../../common/voice'
import { NodeCard } from '../../../kit/canvas/nodeParts'
import { cn } from '../../../kit/cn'
import { Tabs, TabsContent, TabsList, TabsTab } from '../../../kit/content/Tabs'
import type { RefClipState, ReferenceProbe } from '../work/recording/referenceClip'
import type { DesignSource } from '../work/voiceDesign'
import {
  DEFAULT_VOICE_SOURCE,
  VOICE_GEN_MODES,
  type VoiceGenMode,
  type VoiceSource,
} from '../work/voiceSource'
import { DesignAttributePicker } from './DesignAttributePicker'
import { ReferenceUploadForm } from './ReferenceUploadForm'
import { TemplateVoicePicker, UserVoicePicker } from './VoiceSourcePicker'

const ICONS: Record<VoiceGenMode, LucideIcon> = { design: Brush, template: AudioLines, mine: Mic }

interface VoiceSourceCardProps {
  genMode: VoiceGenMode
  disabled: boolean
  designSource: DesignSource
  cloneSource: VoiceSource
  userVoices: UserVoice[]
  probe: ReferenceProbe | null
  refClip: RefClipState
  uploadConfirmed: boolean
  className?: string
  onGenModeChange(genMode: VoiceGenMode): void
  onDesignChange(designSource: DesignSource): void
  onCloneChange(cloneSource: VoiceSource): void
  /** Without a path, the user is asked for a file. */
  onPickAudio(path?: string): void
  onUploadConfirmedChange(confirmed: boolean): void
  /** Only where the user's voices could not be loaded. */
  onReloadUserVoices?(): void
  onRenameUserVoice(voice: UserVoice, name: string): void
  onRemoveUserVoice(voice: UserVoice): void
}

/** The choice of the voice that reads. */
export function VoiceSourceCard(props: VoiceSourceCardProps) {
  const { genMode, disabled, cloneSource, className } = props
  const { t } = useTranslation()
  const choose = (choice: Partial<VoiceSource>) =>
    props.onCloneChange({ ...DEFAULT_VOICE_SOURCE, ...choice })
  return (
    <NodeCard className={cn('gap-3 p-4', className)}>
      <Tabs value={genMode} onValueChange={props.onGenModeChange} className="gap-4">
        <TabsList className="w-full" aria-label={t('voice.card.mode')}>
          {VOICE_GEN_MODES.map((mode) => (
            <GenModeTab key={mode} mode={mode} disabled={disabled} />
          ))}
        </TabsList>
        <TabsContent value="design">
          <DesignAttributePicker
            value={props.designSource}
            disabled={disabled}
            onChange={props.onDesignChange}
          />
        </TabsContent>
        <TabsContent value="template">
          <TemplateVoicePicker
            selectedId={cloneSource.templateId}
            disabled={disabled}
            onSelect={({ id, name }) => choose({ templateId: id, templateName: name })}
          />
        </TabsContent>
        <TabsContent value="mine">
          {cloneSource.sourceType === 'upload' ? (
            <ReferenceUploadForm
              value={cloneSource}
              probe={props.probe}
              refClip={props.refClip}
              disabled={disabled}
              confirmed={props.uploadConfirmed}
              onChange={props.onCloneChange}
              onPickAudio={props.onPickAudio}
              onConfirmChange={props.onUploadConfirmedChange}
              onBack={() => choose({ sourceType: 'user' })}
            />
          ) : (
            <UserVoicePicker
              voices={props.userVoices}
              selectedId={cloneSource.userVoiceId}
              disabled={disabled}
              onSelect={({ id, refAudioKey, refText }) =>
                choose({ sourceType: 'user', userVoiceId: id, refAudioKey, refText })
              }
              onAdd={() => choose({ sourceType: 'upload' })}
              onReload={props.onReloadUserVoices}
              onRename={props.onRenameUserVoice}
              onRemove={props.onRemoveUserVoice}
            />
          )}
        </TabsContent>
      </Tabs>
    </NodeCard>
  )
}

function GenModeTab({ mode, disabled }: { mode: VoiceGenMode; disabled: boolean }) {
  const { t } = useTranslation()
  const Icon = ICONS[mode]
  return (
    <TabsTab
      value={mode}
      disabled={disabled}
      className="h-auto basis-0 flex-col gap-1 px-0.5 py-1.5 sm:h-auto"
    >
      <Icon />
      {t(`voice.genMode.${mode}`)}
    </TabsTab>
  )
}
