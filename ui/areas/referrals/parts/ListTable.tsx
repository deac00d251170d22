import type { ReactNode } from 'react'
import { GrowingRows } from '../../../kit/content/GrowingRows'
import { ScrollArea } from '../../../kit/content/ScrollArea'
import {
  Frame,
  Table,
  TableBody,
  TableEmptyRow,
  TableHead,
  TableHeader,
  TableLoadingRow,
  TableRow,
} from '../../../kit/content/Table'

interface ListTableProps<Row> {
  /** The last one stands at the right edge. */
  columns: string[]
  /** Undefined while they are still loading. */
  rows: Row[] | undefined
  /** What is said where there are none. */
  empty: { icon: ReactNode; title: string }
  children(row: Row): ReactNode
}

/** A long list scrolls below its header. */
export function ListTable<Row>({ columns, rows, empty, children }: ListTableProps<Row>) {
  return (
    <Frame>
      {/* Scrolled here and not by the table itself, or else the header would go along. */}
      <ScrollArea className="h-auto max-h-96 **:data-[slot=table-container]:overflow-visible *:data-[slot=scroll-area-viewport]:max-h-96">
        <Table>
          <TableHeader className="sticky top-0 z-1 bg-muted">
            <TableRow>
              {columns.map((label, index) => (
                <TableHead
                  key={label}
                  className={`leading-4 @max-4xl:whitespace-normal ${index === columns.length - 1 ? 'text-end' : ''}`}
                >
                  {label}
                </TableHead>
              ))}
            </TableRow>
          </TableHeader>
          <TableBody>
            {!rows && <TableLoadingRow colSpan={columns.length} />}
            {rows?.length === 0 && <TableEmptyRow colSpan={columns.length} {...empty} />}
            {rows && (
              <GrowingRows rows={rows} end="tr">
                {children}
              </GrowingRows>
            )}
          </TableBody>
        </Table>
      </ScrollArea>
    </Frame>
  )
}
