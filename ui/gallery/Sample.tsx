import type { ReactNode } from 'react'
import { Button } from '../kit/controls/Button'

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

interface ScenesProps {
  names: string[]
  current: string
  onOpen(name: string): void
  children: ReactNode
}

/** A page of the gallery that shows whole screens, one scene at a time. */
export const Scenes = ({ names, current, onOpen, children }: ScenesProps) => (
  <div className="flex h-full flex-col">
    <div data-slot="scenes" className="flex flex-wrap gap-1 border-b p-1">
      {names.map((name) => (
        <Button
          key={name}
          size="xs"
          variant={name === current ? 'secondary' : 'ghost'}
          onClick={() => onOpen(name)}
        >
          {name}
        </Button>
      ))}
    </div>
    <div className="min-h-0 flex-1">{children}</div>
  </div>
)
