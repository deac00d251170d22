import { Input as HeadlessInput } from '@base-ui/react/input'
import type { ComponentProps } from 'react'
import { cn } from '../cn'

const HEIGHTS = {
  sm: 'h-[30px] px-[9px] sm:h-[26px]',
  default: 'h-[34px] px-[11px] sm:h-[30px]',
  lg: 'h-[38px] px-[11px] sm:h-[34px]',
}

export type InputProps = Omit<ComponentProps<typeof HeadlessInput>, 'size' | 'className'> & {
  /** The look's size; a number is the native attribute. */
  size?: keyof typeof HEIGHTS | number
  /** Without a frame of its own, for a place inside another control. */
  unstyled?: boolean
  /** A plain element in place of the headless kit's field control. */
  nativeInput?: boolean
  className?: string
}

export function Input(props: InputProps) {
  const { size = 'default', unstyled, nativeInput, className, style, ...input } = props
  const look = typeof size === 'number' ? 'default' : size
  const shared = {
    'data-slot': 'input',
    autoComplete: 'off', // what was typed elsewhere is a browser's business, not an application's
    ...input,
    ...(typeof size === 'number' && { size }),
    className: cn(
      // Autofill must not repaint the field: its colour change takes for ever.
      'w-full min-w-0 rounded-[inherit] bg-transparent outline-none [transition:background-color_5000000s] placeholder:text-muted-foreground/72',
      HEIGHTS[look],
      input.type === 'search' &&
        '[&::-webkit-search-cancel-button]:appearance-none [&::-webkit-search-decoration]:appearance-none',
      input.type === 'file' &&
        'text-muted-foreground file:me-3 file:h-full file:bg-transparent file:font-medium file:text-foreground file:text-sm',
    ),
  }
  return (
    <span
      data-slot="input-control"
      data-size={look}
      className={cn(unstyled ? 'inline-flex w-full' : 'field-frame', className)}
    >
      {nativeInput ? (
        <input
          {...(shared as ComponentProps<'input'>)}
          style={typeof style === 'function' ? undefined : style}
        />
      ) : (
        <HeadlessInput {...shared} style={style} />
      )}
    </span>
  )
}
