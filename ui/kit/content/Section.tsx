import type { ReactNode } from 'react'

interface SectionProps {
  title: string
  description: string
  children: ReactNode
}

export const Section = ({ title, description, children }: SectionProps) => (
  <section className="grid grid-cols-1 gap-3">
    <div className="grid gap-1">
      <h2 className="font-heading font-semibold text-lg">{title}</h2>
      <p className="text-muted-foreground text-sm">{description}</p>
    </div>
    {children}
  </section>
)
