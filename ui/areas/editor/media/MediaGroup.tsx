/*
 * Draws one kind of library file as a foldable list of tiles or rows. Layout, search text and
 * folded kinds come from the shared `mediaView` atom, so each group follows the same settings and
 * folding writes back to it. Adding and removing are handed up to the caller with the asset's id.
 */
import { useAtom } from '@xstate/store-react'
import { ChevronRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../kit/cn'
import { Collapsible, CollapsiblePanel, CollapsibleTrigger } from '../../../kit/content/Collapsible'
import { changeMediaView, mediaView } from '../work/editorView'
import { MediaRow, MediaTile } from './MediaItem'
import type { MediaAssetGroup } from './mediaGroups'

interface MediaGroupProps {
  group: MediaAssetGroup
  /**
   * Number of clips by asset id; an id that isn't in it counts as 0.
   */
  usage: Map<string, number>
  onAdd(assetId: string): void
  onRemove(assetId: string): void
}

/** All files of one kind, which the user can fold up. */
export function MediaGroup({ group, usage, onAdd, onRemove }: MediaGroupProps) {
  const { t } = useTranslation()
  const { layout, query, closed } = useAtom(mediaView)
  const { kind, labelKey, icon: Icon, items } = group
  // A kind without files, or without matches for the search, loses its heading too.
  if (items.length === 0) return null
  // The other folded kinds. Opening stores just these, and folding adds this kind to them, so it
  // is never listed twice: with `audio` folded, folding `video` gives `audio, video`. A search
  // opens the panel without touching the list, so the folds are back once the query is cleared.
  const others = closed.filter((one) => one !== kind)
  // Both take the same props, so the list below needn't know which of them it draws.
  const Item = layout === 'grid' ? MediaTile : MediaRow
  return (
    <Collapsible
      open={query.trim() !== '' || !closed.includes(kind)} // what was found is always seen
      onOpenChange={(isOpen) => changeMediaView({ closed: isOpen ? others : [...others, kind] })}
    >
      <CollapsibleTrigger className="group/trigger flex w-full items-center gap-1.5 rounded-md py-1.5 font-medium text-sm">
        <ChevronRight className="size-4 text-muted-foreground transition-transform group-data-panel-open/trigger:rotate-90" />
        <Icon className="size-4 text-muted-foreground" />
        {t(labelKey)}
        <span className="text-muted-foreground tabular-nums">· {items.length}</span>
      </CollapsibleTrigger>
      <CollapsiblePanel className="-mx-1">
        <ul
          className={cn(
            'grid p-1 pb-2',
            // Hundreds of files are only laid out where the user looks. The margin is for the ring of the focus.
            '*:[content-visibility:auto] *:[overflow-clip-margin:4px]',
            layout === 'grid'
              ? 'grid-cols-[repeat(auto-fill,minmax(5.5rem,1fr))] gap-2 *:[contain-intrinsic-block-size:auto_160px]'
              : '*:[contain-intrinsic-block-size:auto_40px]',
          )}
        >
          {items.map((asset) => (
            <Item
              key={asset.id}
              asset={asset}
              usage={usage.get(asset.id) ?? 0}
              onAdd={() => onAdd(asset.id)}
              onRemove={() => onRemove(asset.id)}
            />
          ))}
        </ul>
      </CollapsiblePanel>
    </Collapsible>
  )
}
