/*
 * Divides the choice of a voice into three tabs: one designed by attributes, a sample voice, or
 * the user's own. The open tab is no state of this card: `genModeOf` derives it from the settings,
 * and a press on a tab goes to the flow's action. The panels likewise read from the flow or report
 * to it.
 */
import { AudioLines, Brush, type LucideIcon, Mic } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { NodeCard } from '../../../kit/canvas/nodeParts'
import { Tabs, TabsContent, TabsList, TabsTab } from '../../../kit/content/Tabs'
import { useVoiceFlow } from '../work/voiceFlow'
import { genModeOf } from '../work/voiceSettings'
import { VOICE_GEN_MODES, type VoiceGenMode } from '../work/voiceSource'
import { DesignAttributePicker } from './DesignAttributePicker'
import { ReferenceUploadForm } from './ReferenceUploadForm'
import { TemplateVoicePicker, UserVoicePicker } from './VoiceSourcePicker'

/**
 * Typed as a full record, so a mode without an icon does not compile.
 */
const ICONS: Record<VoiceGenMode, LucideIcon> = { design: Brush, template: AudioLines, mine: Mic }

/** The choice of the voice that reads. */
export function VoiceSourceCard() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const { settings, isLocked } = state
  // The last tab has two faces: the upload form while the source type is 'upload', the list of
  // kept voices for any other type.
  return (
    <NodeCard className="gap-3 p-4">
      <Tabs
        value={genModeOf(settings)}
        onValueChange={actions.handleGenModeChange}
        className="gap-4"
      >
        <TabsList className="w-full" aria-label={t('voice.card.mode')}>
          {VOICE_GEN_MODES.map((mode) => (
            <GenModeTab key={mode} mode={mode} disabled={isLocked} />
          ))}
        </TabsList>
        <TabsContent value="design">
          <DesignAttributePicker
            value={settings.design}
            disabled={isLocked}
            onChange={(design) => actions.handleSettingsChange({ design })}
          />
        </TabsContent>
        <TabsContent value="template">
          <TemplateVoicePicker />
        </TabsContent>
        <TabsContent value="mine">
          {settings.cloneSource.sourceType === 'upload' ? (
            <ReferenceUploadForm />
          ) : (
            <UserVoicePicker />
          )}
        </TabsContent>
      </Tabs>
    </NodeCard>
  )
}

/**
 * The mode is both the value that ties the tab to its panel and the end of its translation key, so
 * a new mode needs a panel and a text under that same word.
 */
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
