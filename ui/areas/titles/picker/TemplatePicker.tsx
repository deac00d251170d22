import { useAtom } from '@xstate/store-react'
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { TemplateId } from '../../../../common/titles'
import type { FreeformConfig } from '../../../../common/titles/freeformConfig'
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
  const sharedConfig = useAtom(state, (latest) => latest.sharedConfig)
  const designs = useAtom(state, (latest) => latest.designs)
  const fixed = useAtom(
    state,
    (latest) => latest.fixedTemplates,
    (one, other) => one.join() === other.join(),
  )
  const rendering = useAtom(state, (latest) => latest.rendering)
  /** The saved design that was chosen here last, and the one that it replaced. */
  const [applied, setApplied] = useState<{ id: string; before: TitleConfig } | null>(null)
  if (applied?.before === sharedConfig) setApplied(null) // the user has taken it back
  const isOwn = isFreeform(sharedConfig)
  /** The free design with the user's changes, which stay while it is pressed again. */
  const left = designs.freeform as FreeformConfig
  const origin = presetOf(left)
  const kept = isOwn && applied ? null : origin
  function choose(id: TemplateId, config: TitleConfig, savedId?: string) {
    const before = state.get().sharedConfig
    actions.handleTemplate(id, config)
    setApplied(savedId === undefined ? null : { id: savedId, before })
  }
  function chooseLeft(id: TemplateId) {
    actions.handleTemplate(id)
    setApplied(null)
  }
  return (
    <div className="grid gap-3">
      <button
        type="button"
        aria-pressed={isOwn && !origin && !applied}
        disabled={rendering}
        onClick={() =>
          origin ? choose('freeform', DEFAULT_FREEFORM_CONFIG) : chooseLeft('freeform')
        }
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
          {fixed.map((id) => (
            <TemplateTile
              key={id}
              name={t(TEMPLATE_NAMES[id])}
              note={t('tools.autoThumbnail.name')}
              templateId={id}
              config={designs[id]}
              active={!applied && designs[id] === sharedConfig}
              disabled={rendering}
              onSelect={() => chooseLeft(id)}
            />
          ))}
          {TITLE_PRESETS.map((preset) => (
            <TemplateTile
              key={preset.id}
              name={t(preset.nameKey)}
              config={preset === kept ? left : preset.config}
              active={isOwn && preset === kept}
              disabled={rendering}
              onSelect={() =>
                preset === kept ? chooseLeft('freeform') : choose('freeform', preset.config)
              }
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
