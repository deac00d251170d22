import { useState } from 'react'

/** The rows of one page, and what `TablePagination` or `Pager` needs to show the others. */
export function usePages<Row>(all: readonly Row[], pageSize: number) {
  const [chosen, choose] = useState(1)
  const totalPages = Math.max(1, Math.ceil(all.length / pageSize))
  const currentPage = Math.min(chosen, totalPages) // the list may have become shorter
  return {
    rows: all.slice((currentPage - 1) * pageSize, currentPage * pageSize),
    pages: { currentPage, totalPages, total: all.length, pageSize, onPageChange: choose },
  }
}
