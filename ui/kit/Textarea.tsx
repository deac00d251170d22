/*
 * A text box that grows with its contents, in a span that carries the frame. The properties part
 * three ways: `className` styles the span, five go to `Field.Control`, and the rest land on the
 * textarea itself.
 */
import { Field } from '@base-ui/react/field'
import type { ComponentProps } from 'react'
import { cn } from './cn'

const SIZES = {
  sm: 'min-h-[78px] px-[9px] py-[3px] sm:min-h-[66px]',
  default: 'min-h-[82px] px-[11px] py-[5px] sm:min-h-[70px]',
  lg: 'min-h-[86px] px-[11px] py-[7px] sm:min-h-[74px]',
}

export type TextareaProps = ComponentProps<'textarea'> & {
  size?: keyof typeof SIZES
  /** Without a frame of its own, for a place inside another control. */
  unstyled?: boolean
}

export function Textarea(props: TextareaProps) {
  const { size = 'default', unstyled, className, ...rest } = props
  // `Field.Control` needs these five itself to keep the field's value, disabled state and label in
  // step, so they are taken out of what is spread on the textarea.
  const { value, defaultValue, disabled, id, name, ...textarea } = rest
  return (
    <span
      data-slot="textarea-control"
      data-size={size}
      className={cn(unstyled ? 'inline-flex w-full' : 'field-frame', className)}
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
            className={cn(
              'field-sizing-content w-full resize-none rounded-[inherit] bg-transparent outline-none placeholder:text-muted-foreground/72',
              SIZES[size],
            )}
          />
        }
      />
    </span>
  )
}
