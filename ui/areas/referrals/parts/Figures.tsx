/*
 * Shows labelled values, alone or in a grid whose columns adapt to the width.
 */
import { Skeleton } from '../../../kit/content/Skeleton'

interface FigureProps {
  /**
   * Also the key within Figures, so no two figures of one list may share a label.
   */
  label: string
  /** Undefined while it is still loading. */
  value: string | undefined
}

/**
 * The skeleton stands in only for a missing value; empty text would show as a blank.
 */
export const Figure = ({ label, value }: FigureProps) => (
  <dl className="grid content-start gap-1">
    <dt className="text-muted-foreground text-sm">{label}</dt>
    <dd className="wrap-anywhere font-semibold text-xl tabular-nums">
      {value ?? <Skeleton aria-busy className="h-lh w-20" />}
    </dd>
  </dl>
)

/** A few of them side by side. */
export const Figures = ({ figures }: { figures: FigureProps[] }) => (
  <div className="grid grid-cols-[repeat(auto-fit,minmax(10rem,1fr))] gap-3">
    {figures.map((figure) => (
      <div key={figure.label} className="rounded-xl border px-4 py-3">
        <Figure {...figure} />
      </div>
    ))}
  </div>
)
