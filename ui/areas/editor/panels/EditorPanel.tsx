import type { ReactNode } from 'react'

interface EditorPanelProps {
  title: string
  subtitle?: string
  children: ReactNode
}

/** What stands beside the rail, but for the media. */
export const EditorPanel = ({ title, subtitle, children }: EditorPanelProps) => (
  <section
    aria-label={title}
    className="flex min-h-0 grow flex-col gap-4 overflow-y-auto p-3 [container-type:size] *:shrink-0"
  >
    <header className="grid gap-1">
      <h2 className="font-heading font-semibold text-sm">{title}</h2>
      {subtitle && <p className="text-muted-foreground text-sm">{subtitle}</p>}
    </header>
    {children}
  </section>
)

interface PresetGroupProps {
  label: string
  /** How wide each is at least. */
  columnRem: number
  children: ReactNode
}

/** Things of one kind that the user can add. */
export const PresetGroup = ({ label, columnRem, children }: PresetGroupProps) => (
  <div className="grid gap-2">
    <h3 className="text-muted-foreground text-xs">{label}</h3>
    <div
      className="grid gap-2"
      style={{ gridTemplateColumns: `repeat(auto-fill, minmax(${columnRem}rem, 1fr))` }}
    >
      {children}
    </div>
  </div>
)

/** In place of what needs a clip that is selected. */
export const NothingChosen = ({ children }: { children: string }) => (
  <p className="text-balance rounded-xl border border-input border-dashed px-4 py-[min(2rem,5cqh)] text-center text-muted-foreground text-sm">
    {children}
  </p>
)
