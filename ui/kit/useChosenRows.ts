import { type KeyboardEvent, useState } from 'react'

export interface ChoosableRow {
  id: string
  /** What takes it: only a press of its own, a range that goes over it as well, or even "all". */
  takenBy: 'press' | 'range' | 'all'
}

/**
 * Lets the user choose several rows of a list by their checkboxes: a press with Shift goes for all rows
 * since the last one, the arrows lead from row to row, with Shift they take both, and Ctrl+A takes all.
 */
export function useChosenRows(rows: ChoosableRow[]) {
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set())
  const [pressed, setPressed] = useState('')
  const [focused, setFocused] = useState('')
  const reachedByTab = rows.some(({ id }) => id === focused) ? focused : rows[0]?.id
  const all = rows.filter(({ takenBy }) => takenBy === 'all').map(({ id }) => id)
  const order = rows.map(({ id }) => id)
  const elsewhere = [...chosen].filter((id) => !order.includes(id))

  function choose(ids: string[], isChosen = true) {
    const next = new Set(chosen)
    for (const id of ids) next[isChosen ? 'add' : 'delete'](id)
    setChosen(next)
  }

  function rangeTo(id: string) {
    const [from = -1, to = -1] = [pressed, id].map((end) => order.indexOf(end))
    if (from < 0) return [id]
    return rows
      .slice(Math.min(from, to), Math.max(from, to) + 1)
      .filter((row) => row.takenBy !== 'press' || row.id === id)
      .map((row) => row.id)
  }

  return {
    /** Those chosen, in the order of the list, after any of another list; all while there is none. */
    taken: chosen.size > 0 ? [...elsewhere, ...order.filter((id) => chosen.has(id))] : all,
    isAll: chosen.size === 0 && all.length > 1,
    /** For the checkbox of a row. */
    boxOf: (id: string) => ({
      checked: chosen.has(id),
      tabIndex: id === reachedByTab ? 0 : -1,
      onFocus: () => setFocused(id),
      onCheckedChange(isChosen: boolean, { event }: { event: Event }) {
        const isRange = 'shiftKey' in event && event.shiftKey === true
        choose(isRange ? rangeTo(id) : [id], isChosen)
        setPressed(id)
      },
    }),
    /** For the element around the list and what else has the focus meanwhile, such as a search. */
    onKeyDown(event: KeyboardEvent) {
      const { key, target, currentTarget } = event
      const isTyped = target instanceof HTMLInputElement && target.value !== ''
      if (key.toLowerCase() === 'a' && (event.ctrlKey || event.metaKey) && !isTyped) {
        event.preventDefault()
        choose(all)
      }
      const step = { ArrowDown: 1, ArrowUp: -1 }[key]
      if (!step) return
      event.preventDefault()
      const boxes = [...currentTarget.querySelectorAll<HTMLElement>('[role=checkbox]')]
      const from = boxes.indexOf(target as HTMLElement)
      boxes[from + step]?.focus()
      if (event.shiftKey) choose([rows[from], rows[from + step]].flatMap((row) => row?.id ?? []))
    },
  }
}
