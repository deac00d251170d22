import { useAtom } from '@xstate/store-react'
import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { FreeformConfig } from '../../../../common/titles/freeformConfig'
import { useWork } from '../../../project/work'
import { DEFAULT_FREEFORM_CONFIG, presetOf, TITLE_PRESETS } from '../design/presets'
import { isFreeform } from '../titleTemplates'
import { titleWork } from '../titleWork'
import { TemplateTile } from './TemplateTile'

/** The designs to start from. What the user has written moves along to the one they choose. */
export function TemplatePicker() {
  const { t } = useTranslation()
  const { state, actions } = useWork(titleWork)
  const sharedConfig = useAtom(state, (latest) => latest.sharedConfig)
  const rendering = useAtom(state, (latest) => latest.rendering)
  const own = isFreeform(sharedConfig) ? sharedConfig : null
  const chosen = own && presetOf(own)
  const choose = (config: FreeformConfig) => actions.handleTemplate('freeform', config)
  return (
    <div className="grid gap-3">
      <button
        type="button"
        aria-pressed={own !== null && !chosen}
        disabled={rendering}
        onClick={() => (chosen || !own) && choose(DEFAULT_FREEFORM_CONFIG)}
        className="focus-ring disabled-look flex items-center gap-3 rounded-lg border p-3 text-start hover:bg-accent/50 aria-pressed:border-primary"
      >
        <span className="grid size-10 shrink-0 place-items-center rounded-md bg-muted">
          <Plus aria-hidden className="size-5" />
        </span>
        <span className="grid">
          <span className="font-medium text-sm">{t('autoThumbnail.templates.freeform')}</span>
          <span className="text-muted-foreground text-xs">{t('titleWorkflow.freeformHint')}</span>
        </span>
      </button>
      <div className="grid grid-cols-2 gap-3">
        {TITLE_PRESETS.map((preset) => (
          <TemplateTile
            key={preset.id}
            name={t(preset.nameKey)}
            // With the user's changes, which stay while it is pressed again.
            config={own && preset === chosen ? own : preset.config}
            active={preset === chosen}
            disabled={rendering}
            onSelect={() => preset !== chosen && choose(preset.config)}
          />
        ))}
      </div>
    </div>
  )
}
