/*
 * Switches between making one voice and making many with two tabs. The parent holds the choice: it
 * passes a flag in and gets the name of the chosen mode back.
 */
import { useTranslation } from 'react-i18next'
import { Tabs, TabsList, TabsTab } from '../../../kit/content/Tabs'
import type { VoiceBatchDraft } from '../work/voiceBatchDraft'

/**
 * Each name is the value of a tab and also the end of its translation key, so a new mode needs a
 * text under voiceBatch.
 */
const MODES = ['single', 'batch'] as const

interface VoiceBatchModeSwitchProps {
  active: boolean
  onChange(mode: VoiceBatchDraft['mode']): void
}

/** One voice, or many at once. */
export function VoiceBatchModeSwitch({ active, onChange }: VoiceBatchModeSwitchProps) {
  const { t } = useTranslation()
  return (
    <Tabs value={active ? 'batch' : 'single'} onValueChange={onChange}>
      <TabsList>
        {MODES.map((mode) => (
          <TabsTab key={mode} value={mode} className="h-6 text-xs sm:h-6 sm:text-xs">
            {t(`voiceBatch.${mode}`)}
          </TabsTab>
        ))}
      </TabsList>
    </Tabs>
  )
}
