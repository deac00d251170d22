/*
 * Draws the choice of a starting design: a freeform button on top, then a tab of built-in designs
 * and a tab of saved ones. What is shown comes from the titleWork store, and a press goes back to
 * it as a tile id through handleTile, so this component holds no selection of its own. The
 * built-in tab lists the fixed templates first and the presets after them. While the store says
 * that it is rendering, the choices here are disabled.
 */
import { useAtom } from '@xstate/store-react'
import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Tabs, TabsContent, TabsList, TabsTab } from '../../../kit/content/Tabs'
import { useWork } from '../../../project/work'
import { TITLE_PRESETS } from '../design/presets'
import { designOf } from '../work/tileDesigns'
import { titleWork } from '../work/titleWork'
import { SavedTemplatesGrid } from './SavedTemplatesGrid'
import { TemplateTile } from './TemplateTile'
import { TEMPLATE_NAMES } from './templateNames'

/** The designs to start from. What the user has written moves along to the one they choose. */
export function TemplatePicker() {
  const { t } = useTranslation()
  const { state, actions } = useWork(titleWork)
  const templateId = useAtom(state, (latest) => latest.templateId)
  const designs = useAtom(state, (latest) => latest.designs)
  const tiles = useAtom(state, (latest) => latest.tiles)
  const changed = useAtom(state, (latest) => latest.changed)
  const saved = useAtom(state, (latest) => latest.saved)
  // The ids are compared by content, as joined text. A new array with the same ids in the same
  // order therefore causes no redraw, while a changed order does, because the tiles follow it.
  const fixed = useAtom(
    state,
    (latest) => latest.fixedTemplates,
    (one, other) => one.join() === other.join(),
  )
  const rendering = useAtom(state, (latest) => latest.rendering)
  // A template id is not enough to mark a tile, since presets are drawn as freeform too. The tiles
  // record says which tile was taken for the current template, and that id is what gets compared
  // below.
  const chosen = tiles[templateId]
  // designOf needs these four together to find the design behind a tile id; fixed, preset and
  // saved tiles all pass the same bundle.
  const all = { designs, tiles, changed, saved }
  // Props shared by fixed and preset tiles, spread into each so that both mark, disable and choose
  // in the same way.
  const tile = (id: string) => ({
    active: id === chosen,
    disabled: rendering,
    onSelect: () => actions.handleTile(id),
  })
  return (
    <div className="grid gap-3">
      <button
        type="button"
        aria-pressed={chosen === 'freeform'}
        disabled={rendering}
        onClick={() => actions.handleTile('freeform')}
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
              config={designOf(all, id)}
              {...tile(id)}
            />
          ))}
          {TITLE_PRESETS.map((preset) => (
            <TemplateTile
              key={preset.id}
              name={t(preset.nameKey)}
              config={designOf(all, preset.id)}
              {...tile(preset.id)}
            />
          ))}
        </TabsContent>
        <TabsContent value="saved">
          <SavedTemplatesGrid
            chosen={chosen}
            disabled={rendering}
            kept={saved}
            designOf={(id) => designOf(all, id)}
            onChoose={actions.handleTile}
          />
        </TabsContent>
      </Tabs>
    </div>
  )
}
