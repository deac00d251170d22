import { type ReactNode, useId } from 'react'
import { cn } from '../cn'

interface SettingFieldProps {
  label: string
  /** A button at the other end of the label's row. */
  action?: ReactNode
  /** What the setting changes. */
  hint?: string
  example?: string
  className?: string
  /** The control or controls. */
  children: ReactNode
}

export function SettingField(props: SettingFieldProps) {
  const { label, action, hint, example, className, children } = props
  const id = useId()
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset's legend can't be laid out
    <div role="group" aria-labelledby={id} className={cn('flex flex-col gap-2', className)}>
      <div className="flex items-center justify-between gap-2">
        <span id={id} className="font-medium text-sm">
          {label}
        </span>
        {action}
      </div>
      {children}
      {hint && <p className="text-muted-foreground text-xs">{hint}</p>}
      {example && <p className="text-muted-foreground text-xs italic">{example}</p>}
    </div>
  )
}
