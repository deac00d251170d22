import type { ReactNode } from 'react'
import { ScrollArea } from '../kit/content/ScrollArea'

/** A single row, however many stand in it. The wheel leads along it, for few mice have a second one. */
export const ScrollRow = ({ children }: { children: ReactNode }) => (
  <ScrollArea
    scrollFade
    className="h-auto min-w-0 flex-1"
    onWheel={({ currentTarget, deltaX, deltaY }) => {
      const row = currentTarget.querySelector('[data-slot=scroll-area-viewport]')
      if (Math.abs(deltaY) > Math.abs(deltaX)) row?.scrollBy({ left: deltaY })
    }}
  >
    <div className="flex w-max items-center gap-1.5 p-1">{children}</div>
  </ScrollArea>
)

/** For the `ref` of what the user should see in its row. The page around that stays where it is. */
export function bringIntoView(item: HTMLElement | null): void {
  const row = item?.closest('[data-slot=scroll-area-viewport]')
  if (!item || !row) return
  const middleOf = (element: Element) => {
    const { left, width } = element.getBoundingClientRect()
    return left + width / 2
  }
  row.scrollLeft += middleOf(item) - middleOf(row)
}
