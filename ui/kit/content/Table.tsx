/*
 * Draws tables in two looks, chosen in CSS alone by whether an ancestor has the slot `frame`.
 * Without one, rows are parted by lines and color themselves. In one, rows draw no lines, and the
 * body's cells make up a raised card with their own borders, corners and background. The rows for
 * empty and loading tables are built from the same row and cell, so they follow both looks.
 */
import { Inbox } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { Spinner } from '../controls/Spinner'
import { styled, styledBlock } from '../styled'
import { EmptyMedia } from './Empty'

/** The muted frame that makes a table's body a raised card below its header. */
export const Frame = styledBlock('frame', 'flex flex-col rounded-2xl bg-muted/72 p-1')

/**
 * Cells can only have round corners where borders are separate, and the spacing of 0 then keeps
 * the cells of the card joined.
 */
const Plain = styled(
  'table',
  'table',
  'w-full caption-bottom text-sm in-data-[slot=frame]:border-separate in-data-[slot=frame]:border-spacing-0',
)

/**
 * The wrapper scrolls a wide table sideways and is what container queries inside measure. Props,
 * `className` among them, go to the table itself.
 */
export const Table = (props: ComponentProps<typeof Plain>) => (
  <div data-slot="table-container" className="@container relative w-full overflow-x-auto">
    <Plain {...props} />
  </div>
)

export const TableHeader = styled(
  'thead',
  'table-header',
  '[&_tr]:border-b in-data-[slot=frame]:[&_th]:h-9 in-data-[slot=frame]:[&_tr]:border-none in-data-[slot=frame]:[&_tr]:hover:bg-transparent',
)

// In a frame every cell draws its part of the card.
const CARD_CELLS =
  'in-data-[slot=frame]:rounded-xl in-data-[slot=frame]:shadow-xs in-data-[slot=frame]:[&_td]:border-b in-data-[slot=frame]:[&_td]:bg-background in-data-[slot=frame]:[&_tr:first-child_td]:border-t in-data-[slot=frame]:[&_td:first-child]:border-s in-data-[slot=frame]:[&_td:last-child]:border-e in-data-[slot=frame]:[&_tr:first-child_td:first-child]:rounded-ss-xl in-data-[slot=frame]:[&_tr:first-child_td:last-child]:rounded-se-xl in-data-[slot=frame]:[&_tr:last-child_td:first-child]:rounded-es-xl in-data-[slot=frame]:[&_tr:last-child_td:last-child]:rounded-ee-xl in-data-[slot=frame]:[&_tr]:hover:bg-transparent in-data-[slot=frame]:[&_tr[data-state=selected]_td]:bg-primary/8'

/**
 * Outside a frame the last row has no line below it; in a frame its cells keep theirs, which is
 * the lower edge of the card.
 */
export const TableBody = styled(
  'tbody',
  'table-body',
  `not-in-data-[slot=frame]:[&_tr:last-child]:border-0 ${CARD_CELLS}`,
)

/**
 * A row counts as selected by `data-state="selected"`, which the caller sets. In a frame the tint
 * is left to the cells, whose own background would cover that of the row. The bar at the start is
 * drawn in both looks.
 */
export const TableRow = styled(
  'tr',
  'table-row',
  'border-b transition-colors hover:bg-muted/72 not-in-data-[slot=frame]:data-[state=selected]:bg-primary/8 data-[state=selected]:*:first:inset-shadow-[3px_0_var(--primary)] in-data-[slot=frame]:border-none',
)

/**
 * A column headed by a checkbox asks for 1px, so it becomes no wider than its content needs.
 */
export const TableHead = styled(
  'th',
  'table-head',
  'h-10 whitespace-nowrap px-2.5 text-start align-middle font-medium text-muted-foreground leading-none has-[[role=checkbox]]:w-px has-[[role=checkbox]]:pe-0',
)

/**
 * In a frame the outer cells have a border of 1px, so 9px of padding there adds up to the 10px of
 * the others.
 */
export const TableCell = styled(
  'td',
  'table-cell',
  'whitespace-nowrap p-2.5 align-middle leading-snug has-[[role=checkbox]]:pe-0 in-data-[slot=frame]:first:ps-[9px] in-data-[slot=frame]:last:pe-[9px]',
)

interface TableEmptyRowProps {
  /**
   * Has to match the number of columns, or the message is not centered across the table.
   */
  colSpan: number
  icon?: ReactNode
  title?: string
  description?: string
  action?: ReactNode
}

/**
 * Belongs in a table body, as it is a row itself. `whitespace-normal` undoes the `nowrap` of the
 * cell, so that a long description wraps.
 */
export const TableEmptyRow = (props: TableEmptyRowProps) => (
  <TableRow className="hover:bg-transparent">
    <TableCell colSpan={props.colSpan} className="whitespace-normal">
      <div className="flex flex-col items-center gap-3 py-12 text-center leading-normal">
        <EmptyMedia variant="icon" className="mb-2">
          {props.icon ?? <Inbox />}
        </EmptyMedia>
        <p className="font-medium text-sm">{props.title ?? 'Không có dữ liệu'}</p>
        {props.description && <p className="text-muted-foreground text-sm">{props.description}</p>}
        {props.action}
      </div>
    </TableCell>
  </TableRow>
)

export const TableLoadingRow = ({ colSpan, label }: { colSpan: number; label?: string }) => (
  <TableRow className="hover:bg-transparent">
    <TableCell colSpan={colSpan}>
      <div className="flex items-center justify-center gap-2 py-12 text-muted-foreground text-sm">
        <Spinner className="size-4" />
        {label}
      </div>
    </TableCell>
  </TableRow>
)
