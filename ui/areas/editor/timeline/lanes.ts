/** In pixels, as are all here. */
export const HEADER_WIDTH = 150
export const RULER_HEIGHT = 28
/** Above and below the clips of a lane. */
export const LANE_PADDING = 4
