/*
 * Lays out the side panel of the editor as three tabs: templates to choose from, settings of what
 * is selected, and texts in time. The open section belongs to the parent, which can thus switch it
 * from elsewhere, and clicks on a tab are only reported. Being memoized, the panel skips a new
 * drawing of its parent while its props are unchanged, but the parts inside still follow the
 * stores they read themselves.
 */
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { ScrollArea } from '../../../kit/content/ScrollArea'
import { Tabs, TabsContent, TabsList, TabsTab } from '../../../kit/content/Tabs'
import { OriginalDesignButton } from '../picker/OriginalDesignButton'
import { SaveAsTemplateButton } from '../picker/SaveAsTemplateButton'
import { TemplatePicker } from '../picker/TemplatePicker'
import { ClipSettings } from './clips/ClipSettings'
import { TextsPanel } from './clips/TextsPanel'
import { useTextClips } from './clips/useTextClips'
import { DesignSettings } from './DesignSettings'
import { SharedDesignNote } from './SharedDesignNote'

/**
 * The order here is the order of the tabs. Each id is also the end of a translation key and the
 * value of a `TabsContent` below, so a new one needs both.
 */
const TITLE_EDITOR_SECTIONS = ['templates', 'style', 'texts'] as const
export type TitleSection = (typeof TITLE_EDITOR_SECTIONS)[number]

interface TitleSectionsProps {
  section: TitleSection
  onSectionChange(section: TitleSection): void
  /** Of the selected layer; none for the title as a whole. */
  layerId?: string
}

/** How the titles of all videos look. It is not drawn anew while the user writes. */
export const TitleSections = memo(function TitleSections(props: TitleSectionsProps) {
  const { section, onSectionChange, layerId } = props
  const { t } = useTranslation()
  return (
    <Tabs
      className="w-72 shrink-0 gap-0 border-e xl:w-80"
      value={section}
      onValueChange={(value: TitleSection) => onSectionChange(value)}
    >
      <div className="border-b p-2">
        <TabsList aria-label={t('titleWorkflow.sections')} className="w-full">
          {TITLE_EDITOR_SECTIONS.map((id) => (
            <TabsTab key={id} value={id} className="px-1">
              {t(`titleWorkflow.section.${id}`)}
            </TabsTab>
          ))}
        </TabsList>
      </div>
      <ScrollArea key={section} scrollFade className="min-h-0 flex-1">
        <TabsContent value="templates" className="grid gap-3 p-4">
          <SharedDesignNote />
          <TemplatePicker />
        </TabsContent>
        <TabsContent value="style" className="grid gap-3 p-4">
          <div className="flex flex-wrap gap-2 *:grow empty:hidden">
            <SaveAsTemplateButton />
            <OriginalDesignButton />
          </div>
          <SelectedSettings id={layerId} />
        </TabsContent>
        <TabsContent value="texts" className="grid gap-3 p-4">
          <TextsPanel />
        </TabsContent>
      </ScrollArea>
    </Tabs>
  )
})

/** Those of a text in time, or else of the title. */
function SelectedSettings({ id }: { id?: string }) {
  // A selected text in time wins over a selected layer. Its settings are keyed by its id, so that
  // choosing another one starts them afresh instead of carrying over what the fields held. Without
  // such a text, an absent `id` leads to the settings of the whole title.
  const clip = useTextClips().selected
  if (clip) return <ClipSettings key={clip.id} clip={clip} />
  return (
    <>
      <SharedDesignNote />
      <DesignSettings layerId={id} />
    </>
  )
}
