import { type ReactNode, useId } from 'react'
import { cn } from '../cn'

interface SettingFieldProps {
  label: string
  /** What the setting changes. */
  hint?: string
  example?: string
  className?: string
  /** The control or controls. */
  children: ReactNode
}

export function SettingField({ label, hint, example, className, children }: SettingFieldProps) {
  const id = useId()
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset's legend can't be laid out
    <div role="group" aria-labelledby={id} className={cn('flex flex-col gap-2', className)}>
      <span id={id} className="font-medium text-sm">
        {label}
      </span>
      {children}
      {hint && <p className="text-muted-foreground text-xs">{hint}</p>}
      {example && <p className="text-muted-foreground text-xs italic">{example}</p>}
    </div>
  )
}
