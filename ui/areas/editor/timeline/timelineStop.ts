/** Where Tab leads to on the timeline: a clip, or the playhead where there is none. */
export const timelineStop = (): HTMLElement | null =>
  document.querySelector(
    '[data-slot=editor-timeline] :is([data-clip][tabindex="0"], [role=slider])',
  )

export const playhead = (): HTMLElement | null =>
  document.querySelector('[data-slot=editor-timeline] [role=slider]')
