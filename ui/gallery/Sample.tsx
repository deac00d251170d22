import type { ReactNode } from 'react'

/** A page of the gallery that lists controls. */
export const Samples = ({ title, children }: { title?: string; children: ReactNode }) => (
  <main className="mx-auto grid max-w-6xl gap-8 p-6">
    {title && <h1 className="sr-only">{title}</h1>}
    {children}
  </main>
)

/** One control in some of its states. */
export const Sample = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="grid gap-3">
    <h2 className="font-heading font-semibold text-muted-foreground text-sm">{title}</h2>
    <div className="flex flex-wrap items-start gap-3">{children}</div>
  </section>
)
