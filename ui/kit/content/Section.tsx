import type { ReactNode } from 'react'
import { cn } from '../cn'
import { Card } from '../controls/Card'
import { styledBlock } from '../styled'

interface SectionProps {
  title: string
  description: ReactNode
  /** At the right of the title: the one thing to press or to switch here, or a sum. */
  action?: ReactNode
  className?: string
  children?: ReactNode
}

/** A card of a page, for one topic. */
export const Section = ({ title, description, action, className, children }: SectionProps) => (
  <Card render={<section />} className={cn('grid grid-cols-1 content-start gap-4 p-5', className)}>
    <header className="flex items-start justify-between gap-6">
      <div className="grid min-w-0 gap-1">
        <h2 className="font-heading font-semibold text-base leading-snug">{title}</h2>
        <p className="text-muted-foreground text-sm">{description}</p>
      </div>
      {action}
    </header>
    {children}
  </Card>
)

/** Sections, or columns of them, side by side where there is room for two. */
export const SectionPair = styledBlock(
  'section-pair',
  'grid grid-cols-[repeat(auto-fit,minmax(min(100%,26rem),1fr))] gap-4',
)
