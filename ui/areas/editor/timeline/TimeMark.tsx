interface TimeMarkProps {
  /** None is shown without one. */
  sec: number | null
  /** Of the timeline, in seconds too. */
  duration: number
  className: string
}

/** A line through all lanes. */
export const TimeMark = ({ sec, duration, className }: TimeMarkProps) =>
  sec !== null && (
    <div
      className={`pointer-events-none absolute inset-y-0 z-10 w-px ${className}`}
      style={{ left: `${(sec / duration) * 100}%` }}
    />
  )
