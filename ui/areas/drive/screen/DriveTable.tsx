/*
 * Frames whatever rows it is given under four translated column headings. The layout is fixed, so
 * the header cells set the widths and the file column takes what the other three leave. Each row
 * must bring four cells, or one spanning all four.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import {
  Frame,
  Table,
  TableBody,
  TableHead,
  TableHeader,
  TableRow,
} from '../../../kit/content/Table'

/** Files, each with its size, its status and a time. */
export function DriveTable({ children }: { children: ReactNode }) {
  const { t } = useTranslation()
  return (
    <Frame>
      <Table className="min-w-xl table-fixed">
        <TableHeader>
          <TableRow>
            <TableHead>{t('drive.colFile')}</TableHead>
            <TableHead className="w-44">{t('drive.colSize')}</TableHead>
            <TableHead className="w-[28%]">{t('drive.colStatus')}</TableHead>
            <TableHead className="w-22 text-end">{t('drive.colWhen')}</TableHead>
          </TableRow>
        </TableHeader>
        <TableBody>{children}</TableBody>
      </Table>
    </Frame>
  )
}
