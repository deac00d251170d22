/*
 * Shows how many of the videos have a text and lists the kinds of things a title can be made of.
 * The counts and the way to the editor come from the workflow context, so it works only inside
 * TitleWorkflowContext; elsewhere useTitleWorkflow throws.
 */
import {
  Captions,
  Clock,
  Layers,
  type LucideIcon,
  Palette,
  Shapes,
  Sparkles,
  Type,
} from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { EditNode } from '../../../project/exportWorkflow/EditNode'
import { AutoCaptionControls } from '../clips/AutoCaptionControls'
import { useTitleWorkflow } from './titleWorkflow'

/**
 * A key is also the end of its translation key, as in titleWorkflow.feature.timing, so a new entry
 * needs a text as well. The list follows the order written here, and its last entry spans two
 * columns, which fills the row while the count is odd.
 */
const FEATURES = {
  templates: Shapes,
  freeform: Layers,
  content: Type,
  style: Palette,
  timing: Clock,
  effects: Sparkles,
  subtitles: Captions,
} satisfies Record<string, LucideIcon>

type Feature = keyof typeof FEATURES

/** What titles can be, and the way to their editor. */
export function TitleDesignNode() {
  const { t } = useTranslation()
  const { state, designed, openEditor } = useTitleWorkflow()
  const { videos } = state
  return (
    <EditNode
      label={t('titleWorkflow.tabDesign')}
      summary={t('titleWorkflow.designedSummary', {
        designed: designed.length,
        total: videos.length,
      })}
      videos={videos}
      onEdit={openEditor}
      action={videos.length > 0 && <AutoCaptionControls />}
    >
      {(Object.keys(FEATURES) as Feature[]).map((feature) => {
        const Icon = FEATURES[feature]
        return (
          <li key={feature} className="flex items-center gap-2 text-xs last:col-span-2">
            <Icon aria-hidden className="size-4 shrink-0 text-muted-foreground" />
            <span className="text-balance">{t(`titleWorkflow.feature.${feature}`)}</span>
          </li>
        )
      })}
    </EditNode>
  )
}
