/** For a control in a node: pressing it doesn't pan, also where the node lets the pointer through. */
export const CANVAS_CONTROL = 'nodrag nopan pointer-events-auto'

/**
 * For a list in a node: over it, the wheel scrolls the list instead of zooming. With hundreds of rows
 * the view only moves smoothly when those out of sight aren't drawn.
 */
export const CANVAS_LIST =
  'nowheel overflow-y-auto overscroll-contain *:[content-visibility:auto] *:[contain-intrinsic-block-size:auto_48px]'
