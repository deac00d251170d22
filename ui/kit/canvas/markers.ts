/** For a control in a node: pressing it doesn't pan, also where the node lets the pointer through. */
export const CANVAS_CONTROL = 'nodrag nopan pointer-events-auto'

/** For a list in a node: over it, the wheel scrolls the list instead of zooming. */
export const CANVAS_LIST = 'nowheel overflow-y-auto overscroll-contain'
