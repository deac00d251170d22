import { useTranslation } from 'react-i18next'
import type { FreeformConfig } from '../../../../common/titles/freeformConfig'
import { ScrollArea } from '../../../kit/content/ScrollArea'
import { Tabs, TabsContent, TabsList, TabsTab } from '../../../kit/content/Tabs'
import { stretchLayersToHold } from '../design/layerTimes'
import { FreeformLayerFields } from '../panels/FreeformLayerFields'
import { TimingFields } from '../panels/TimingFields'
import { TemplatePicker } from '../picker/TemplatePicker'
import { TimeLimitContext } from '../timeLimit'
import { useTitleCardStore } from '../titleWork'

const TITLE_EDITOR_SECTIONS = ['templates', 'style'] as const
export type TitleSection = (typeof TITLE_EDITOR_SECTIONS)[number]

interface TitleSectionsProps {
  section: TitleSection
  onSectionChange(section: TitleSection): void
  design: FreeformConfig
  selected: string[]
}

/** How the titles of all videos look. */
export function TitleSections({ section, onSectionChange, ...props }: TitleSectionsProps) {
  const { t } = useTranslation()
  return (
    <Tabs
      className="w-80 shrink-0 gap-0 border-e"
      value={section}
      onValueChange={(value) => onSectionChange(value as TitleSection)}
    >
      <div className="border-b p-2">
        <TabsList aria-label={t('titleWorkflow.sections')} className="w-full">
          {TITLE_EDITOR_SECTIONS.map((id) => (
            <TabsTab key={id} value={id}>
              {t(`titleWorkflow.section.${id}`)}
            </TabsTab>
          ))}
        </TabsList>
      </div>
      <ScrollArea scrollFade className="min-h-0 flex-1">
        <TabsContent value="templates" className="p-4">
          <TemplatePicker />
        </TabsContent>
        <TabsContent value="style" className="grid gap-3 p-4">
          <Settings {...props} />
        </TabsContent>
      </ScrollArea>
    </Tabs>
  )
}

/** Of the selected layer, or of the title as a whole. */
function Settings({ design, selected }: Pick<TitleSectionsProps, 'design' | 'selected'>) {
  const { t } = useTranslation()
  const { state, actions } = useTitleCardStore()
  const layer = design.layers.find(({ id }) => id === selected.at(-1))
  const change = (changes: Partial<FreeformConfig>) =>
    actions.handleSharedConfigChange({ ...design, ...changes })
  if (layer) {
    return (
      <FreeformLayerFields
        key={layer.id}
        layer={layer}
        onChange={(changes) =>
          change({
            layers: design.layers.map((one) => (one === layer ? { ...layer, ...changes } : one)),
          })
        }
      />
    )
  }
  return (
    <TimeLimitContext value={state.timeLimit}>
      <h3 className="font-medium text-sm">{t('autoThumbnail.sectionTiming')}</h3>
      <TimingFields
        startSec={design.startSec}
        holdSec={design.holdSec}
        onStart={(startSec) => change({ startSec })}
        onHold={(holdSec) =>
          change({ holdSec, layers: stretchLayersToHold(design.layers, design.holdSec, holdSec) })
        }
      />
    </TimeLimitContext>
  )
}
