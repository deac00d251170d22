import { useAtom } from '@xstate/store-react'
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { TemplateId } from '../../../../common/titles'
import { Tabs, TabsContent, TabsList, TabsTab } from '../../../kit/content/Tabs'
import { useWork } from '../../../project/work'
import { DEFAULT_FREEFORM_CONFIG, presetOf, TITLE_PRESETS } from '../design/presets'
import { isFreeform, type TitleConfig } from '../work/titleTemplates'
import { titleWork } from '../work/titleWork'
import { SavedTemplatesGrid } from './SavedTemplatesGrid'
import { TemplateTile } from './TemplateTile'
import { TEMPLATE_NAMES } from './templateNames'

/** The designs to start from. What the user has written moves along to the one they choose. */
export function TemplatePicker() {
  const { t } = useTranslation()
  const { state, actions } = useWork(titleWork)
  const templateId = useAtom(state, (latest) => latest.templateId)
  const sharedConfig = useAtom(state, (latest) => latest.sharedConfig)
  const rendering = useAtom(state, (latest) => latest.rendering)
  /** The saved design that was chosen here last, and the one that it replaced. */
  const [applied, setApplied] = useState<{ id: string; before: TitleConfig } | null>(null)
  if (applied?.before === sharedConfig) setApplied(null) // the user has taken it back
  const own = isFreeform(sharedConfig) ? sharedConfig : null
  const origin = own && presetOf(own)
  const chosen = applied ? null : origin
  function choose(id: TemplateId, config: TitleConfig, savedId?: string) {
    const before = state.get().sharedConfig
    actions.handleTemplate(id, config)
    setApplied(savedId === undefined ? null : { id: savedId, before })
  }
  function startBlank() {
    if (origin || !own) choose('freeform', DEFAULT_FREEFORM_CONFIG)
    setApplied(null)
  }
  return (
    <div className="grid gap-3">
      <button
        type="button"
        aria-pressed={own !== null && !chosen && !applied}
        disabled={rendering}
        onClick={startBlank}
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
      <Tabs defaultValue="builtin">
        <TabsList variant="underline" className="w-full">
          <TabsTab value="builtin">{t('titleWorkflow.saved.tabBuiltin')}</TabsTab>
          <TabsTab value="saved">{t('titleWorkflow.saved.tabSaved')}</TabsTab>
        </TabsList>
        <TabsContent value="builtin" className="grid grid-cols-2 gap-3">
          {!own && (
            <TemplateTile
              name={t(TEMPLATE_NAMES[templateId])}
              note={t('tools.autoThumbnail.name')}
              templateId={templateId}
              config={sharedConfig}
              active={!applied}
              disabled={rendering}
              onSelect={() => {}}
            />
          )}
          {TITLE_PRESETS.map((preset) => (
            <TemplateTile
              key={preset.id}
              name={t(preset.nameKey)}
              // With the user's changes, which stay while it is pressed again.
              config={own && preset === chosen ? own : preset.config}
              active={preset === chosen}
              disabled={rendering}
              onSelect={() => preset !== chosen && choose('freeform', preset.config)}
            />
          ))}
        </TabsContent>
        <TabsContent value="saved">
          <SavedTemplatesGrid appliedId={applied?.id} disabled={rendering} onApply={choose} />
        </TabsContent>
      </Tabs>
    </div>
  )
}
