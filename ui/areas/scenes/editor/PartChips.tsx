import { Pencil } from 'lucide-react'
import { memo, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { EditToolId } from '../../../../common/scenes/edits'
import { cn } from '../../../kit/cn'
import { CutText } from '../../../kit/content/CutText'
import { Button } from '../../../kit/controls/Button'
import { Toggle } from '../../../kit/controls/Toggle'
import { EditedDot } from '../../../timeline/EditedDot'
import { bringIntoView, ScrollRow } from '../../../timeline/ScrollRow'

interface PartEvents {
  onFocus(index: number): void
  /** Null goes back to the whole video. */
  onEdit(index: number | null): void
}

interface PartChipsProps extends PartEvents {
  fileName: string
  /** The part that is selected on the timeline. */
  selected: number | null
  /** The part that is edited on its own; null for the whole video. */
  editing: number | null
  /** What each part has of its own. */
  clipTools: EditToolId[][]
}

/** The parts of a video: each can be looked at, and be edited on its own. */
export function PartChips({ fileName, selected, editing, clipTools, ...events }: PartChipsProps) {
  const { t } = useTranslation()
  const steady = useSteady(events)
  return (
    <div className="flex items-center gap-2 border-b px-4 py-1.5 text-sm">
      <CutText className="max-w-60 shrink-0 text-muted-foreground">
        {t('editWorkflow.segmentRowLabel', { name: fileName })}
      </CutText>
      <Toggle
        size="sm"
        variant="outline"
        className="px-2.5"
        pressed={editing === null}
        onPressedChange={() => events.onEdit(null)}
      >
        {t('editWorkflow.segmentDefault')}
      </Toggle>
      <ScrollRow>
        {clipTools.map((tools, index) => (
          <PartChip
            // biome-ignore lint/suspicious/noArrayIndexKey: a part is its place among the others
            key={index}
            index={index}
            selected={index === selected}
            active={index === editing}
            edited={tools.length > 0}
            {...steady}
          />
        ))}
      </ScrollRow>
    </div>
  )
}

/** The same functions for as long as the row is there, so that its chips need not be drawn anew. */
function useSteady(events: PartEvents): PartEvents {
  const latest = useRef(events)
  useEffect(() => {
    latest.current = events
  })
  const [steady] = useState<PartEvents>(() => ({
    onFocus: (index) => latest.current.onFocus(index),
    onEdit: (index) => latest.current.onEdit(index),
  }))
  return steady
}

interface PartChipProps extends PartEvents {
  index: number
  selected: boolean
  active: boolean
  edited: boolean
}

/** There can be hundreds. */
const PartChip = memo(function PartChip({
  index,
  selected,
  active,
  edited,
  onFocus,
  onEdit,
}: PartChipProps) {
  const { t } = useTranslation()
  const label = t('editWorkflow.editSegment', { index: index + 1 })
  return (
    <span
      ref={selected || active ? bringIntoView : undefined}
      data-slot="part-chip"
      className={cn(
        'flex shrink-0 items-center rounded-lg border',
        selected && 'border-foreground/50',
        active && 'border-warning bg-warning/8 text-warning-foreground',
      )}
    >
      <Button variant="ghost" size="sm" className="pe-1.5" onClick={() => onFocus(index)}>
        {t('editWorkflow.editingSegment', { index: index + 1 })}
        {edited && <EditedDot />}
      </Button>
      <Button
        variant="ghost"
        size="icon-sm"
        aria-label={label}
        title={active ? t('editWorkflow.stopEditSegment') : label}
        aria-pressed={active}
        onClick={() => onEdit(active ? null : index)}
      >
        <Pencil />
      </Button>
    </span>
  )
})
