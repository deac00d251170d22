import { type ReactNode, useState } from 'react'
import { Fan } from './Fan'

interface FirstStepProps {
  /** What it is about, and the button that takes it, with these properties. */
  children(button: {
    onPointerEnter(): void
    onPointerLeave(): void
    onFocus(): void
    onBlur(): void
  }): ReactNode
}

/** The way on where there is nothing yet. The fan opens for whoever is about to take it. */
export function FirstStep({ children }: FirstStepProps) {
  const [isAbout, setAbout] = useState(false)
  return (
    <section className="fan-stage h-72 rounded-2xl border bg-background">
      <Fan open={isAbout ? 1 : 0.35} />
      <div className="fan-words">
        <div className="px-8">
          {children({
            onPointerEnter: () => setAbout(true),
            onPointerLeave: () => setAbout(false),
            onFocus: () => setAbout(true),
            onBlur: () => setAbout(false),
          })}
        </div>
      </div>
    </section>
  )
}
