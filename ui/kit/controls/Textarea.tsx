import { Field } from '@base-ui/react/field'
import type { ComponentProps } from 'react'
import { cn } from '../cn'

const SIZES = {
  sm: 'px-[9px] [--padding:3px]',
  default: 'px-[11px] [--padding:5px]',
  lg: 'px-[11px] [--padding:7px]',
}

export type TextareaProps = ComponentProps<'textarea'> & {
  size?: keyof typeof SIZES
  /** How many lines it shows at least; it grows with its text. */
  rows?: number
  /** Without a frame of its own, for a place inside another control. */
  unstyled?: boolean
}

export function Textarea(props: TextareaProps) {
  const { size = 'default', unstyled, className, ...rest } = props
  const { value, defaultValue, disabled, id, name, rows = 3, style, ...textarea } = rest
  return (
    <span
      data-slot="textarea-control"
      data-size={size}
      className={cn('min-w-0', unstyled ? 'inline-flex w-full' : 'field-frame', className)} // however long a word is
    >
      <Field.Control
        value={value as string | undefined}
        defaultValue={defaultValue as string | undefined}
        disabled={disabled}
        id={id}
        name={name}
        render={
          <textarea
            data-slot="textarea"
            {...textarea}
            style={{ minHeight: `calc(${rows}lh + 2 * var(--padding))`, ...style }}
            className={cn(
              'field-sizing-content w-full resize-none rounded-[inherit] bg-transparent py-(--padding) leading-6 outline-none placeholder:text-muted-foreground/72 sm:leading-5',
              SIZES[size],
            )}
          />
        }
      />
    </span>
  )
}
