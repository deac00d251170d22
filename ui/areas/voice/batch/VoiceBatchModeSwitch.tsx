import { useTranslation } from 'react-i18next'
import { Tabs, TabsList, TabsTab } from '../../../kit/content/Tabs'
import type { VoiceBatch } from '../work/voiceBatch'

const MODES = ['single', 'batch'] as const

/** One voice, or many at once. */
export function VoiceBatchModeSwitch({ batch }: { batch: Pick<VoiceBatch, 'active' | 'setMode'> }) {
  const { t } = useTranslation()
  return (
    <Tabs value={batch.active ? 'batch' : 'single'} onValueChange={batch.setMode}>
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
