import type { ReactNode } from 'react'

interface HeaderContentProps {
  title: string
  description?: string
  /** Beside the title, such as a badge. */
  note?: ReactNode
  /** The screen's actions, at the right. */
  extra?: ReactNode
  /** As wide as a workflow, in the middle, for forms and for what is read; lists use all the room. */
  narrow?: boolean
  children?: ReactNode
}

/** A screen under its title. */
export const HeaderContent = ({
  title,
  description,
  note,
  extra,
  narrow = false,
  children,
}: HeaderContentProps) => (
  <div
    data-slot="header-content"
    className={`mx-auto flex flex-col gap-6 ${narrow ? 'max-w-266' : 'max-w-410'}`}
  >
    <header className="flex flex-wrap items-start justify-between gap-x-6 gap-y-3">
      <div className="flex min-w-0 flex-col gap-1">
        <div className="flex flex-wrap items-center gap-2">
          <h1 className="display-title text-2xl">{title}</h1>
          {note}
        </div>
        {description && <p className="text-muted-foreground text-sm">{description}</p>}
      </div>
      {extra && <div className="flex flex-wrap items-center gap-2">{extra}</div>}
    </header>
    {children}
  </div>
)
