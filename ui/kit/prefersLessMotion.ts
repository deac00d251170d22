/** For what code moves; for the rest `theme.css` sees to it. */
export const prefersLessMotion = (): boolean =>
  matchMedia('(prefers-reduced-motion: reduce)').matches
