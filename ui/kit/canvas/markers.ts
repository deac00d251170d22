/** For a control in a node: pressing it doesn't pan, also where the node lets the pointer through. */
export const CANVAS_CONTROL = 'nodrag nopan pointer-events-auto'

/**
 * For the card of a step with a list: it reaches down to the end of the canvas, where that is high
 * enough, or to the step below it (`roomAbove`).
 */
export const CANVAS_COLUMN = 'h-[max(400px,var(--room)-var(--above-card))]'

/** For a list in a node: over it, the wheel scrolls the list instead of zooming. */
export const CANVAS_SCROLL = 'nowheel overflow-y-auto overscroll-contain'

/**
 * With hundreds of rows the view only moves smoothly when those out of sight aren't drawn. A screen
 * reader then learns of them only by keyboard.
 */
export const CANVAS_LIST = `${CANVAS_SCROLL} *:[content-visibility:auto] *:[contain-intrinsic-block-size:auto_48px]`

/**
 * For a button that stands in for a step out of view: the keyboard may bring that step into view by
 * reaching the button, and must not be lost then.
 */
export const HIDDEN_UNLESS_FOCUSED = 'not-focus:not-data-popup-open:hidden'
