/** How much of a scrolling element lies under what stays in place, in pixels: its scroll padding. */
export function coveredPart(scroller: Element) {
  const { scrollPaddingLeft, scrollPaddingTop } = getComputedStyle(scroller)
  return {
    left: Number.parseFloat(scrollPaddingLeft) || 0,
    top: Number.parseFloat(scrollPaddingTop) || 0,
  }
}

/** Where the rest of it is on the page. */
export function seenPart(scroller: Element) {
  const { left, top, right, bottom } = scroller.getBoundingClientRect()
  const covered = coveredPart(scroller)
  return { left: left + covered.left, top: top + covered.top, right, bottom }
}
