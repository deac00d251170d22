/*
 * Shows a rail of buttons and, beside it, the one panel that is active. The choice lives in the
 * activePanel atom, so other code can switch panels as well: addMadeFiles sets it to 'media'. In
 * the same way isPanelAwaited lets code outside ask for the focus to move into the panel.
 */
import { useAtom } from '@xstate/store-react'
import { Blend, Bot, Film, Shapes, Sparkles, Type, WandSparkles } from 'lucide-react'
import { type ComponentProps, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { focusFirstControl } from '../../../kit/focusFirstControl'
import { useWork } from '../../../project/work'
import { AiPanel } from '../assistant/panel/AiPanel'
import { MediaPanel } from '../media/MediaPanel'
import { TemplatesDialog } from '../templates/TemplatesDialog'
import { activePanel, type EditorPanel, isPanelAwaited } from '../work/editorView'
import { editorWork } from '../work/editorWork'
import { EffectsPanel } from './EffectsPanel'
import { GraphicsPanel } from './GraphicsPanel'
import { RecipesPanel } from './RecipesPanel'
import { TextPanel } from './TextPanel'
import { TransitionsPanel } from './TransitionsPanel'

/**
 * The order here is the order on the rail. Each key is also a value of activePanel and the end of
 * a text key, as in videoEditor.panel.media, so renaming one means changing all three.
 */
const PANELS = {
  media: { icon: Film, Panel: MediaPanel },
  text: { icon: Type, Panel: TextPanel },
  graphics: { icon: Shapes, Panel: GraphicsPanel },
  effects: { icon: WandSparkles, Panel: EffectsPanel },
  transitions: { icon: Blend, Panel: TransitionsPanel },
  ai: { icon: Bot, Panel: AiPanel },
  recipes: { icon: Sparkles, Panel: RecipesPanel },
}

/** What the user puts into the video, and one-press looks for what is there. */
export function LeftPanels() {
  const { t } = useTranslation()
  const active = useAtom(activePanel)
  // Only this panel is mounted. Switching unmounts it and drops its local state, so what has to
  // last belongs in an atom or in the editor's work.
  const { Panel } = PANELS[active]
  const place = useRef<HTMLDivElement>(null)
  const isAwaited = useAtom(isPanelAwaited)
  // While the assistant's panel is open its news is in sight already, so neither the dot nor the
  // message is shown.
  const hasNews = useAtom(useWork(editorWork).assistant.hasNews) && active !== 'ai'
  // Runs after the render, when the panel is in the page and has controls to focus. The request is
  // reset first so that it counts once; that change runs the effect again, which then returns at
  // once.
  useEffect(() => {
    if (!isAwaited) return
    isPanelAwaited.set(false)
    focusFirstControl(place.current)
  }, [isAwaited])
  // Read out from two places: the dot on the rail and the status line. The status line stays in
  // the page while empty, because screen readers announce text that enters an existing one more
  // reliably.
  const news = t('videoEditor.aiPanel.news')
  return (
    <div className="flex min-h-0 grow">
      <nav
        aria-label={t('videoEditor.toolSearch.group.panel')}
        className="flex w-25 shrink-0 flex-col gap-0.5 overflow-y-auto border-e p-1 [scrollbar-width:none]"
      >
        {(Object.keys(PANELS) as EditorPanel[]).map((panel) => {
          const { icon: Icon } = PANELS[panel]
          return (
            <RailButton
              key={panel}
              aria-current={panel === active}
              onClick={() => activePanel.set(panel)}
            >
              <Icon />
              {t(`videoEditor.panel.${panel}`)}
              {panel === 'ai' && hasNews && (
                <span className="absolute end-5 top-1 size-2.5 rounded-full bg-primary">
                  <span className="sr-only"> ({news})</span>
                </span>
              )}
            </RailButton>
          )
        })}
      </nav>
      <p role="status" className="sr-only">
        {hasNews && `${t('videoEditor.aiPanel.title')}: ${news}`}
      </p>
      <div ref={place} className="flex min-w-0 grow flex-col">
        <Panel />
      </div>
      <TemplatesDialog />
    </div>
  )
}

/** Where there is little room, they are lower, so that all of them are in sight. */
const RailButton = (props: Omit<ComponentProps<'button'>, 'className'>) => (
  <button
    type="button"
    className="focus-ring relative grid h-11 min-h-9 content-center justify-items-center gap-0.5 rounded-lg text-center text-[11px] text-muted-foreground leading-tight transition-colors hover:bg-accent aria-[current=true]:bg-primary/12 aria-[current=true]:text-foreground [&>svg]:size-5"
    {...props}
  />
)
