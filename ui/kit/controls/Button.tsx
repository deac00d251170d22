/*
 * Draws the button and decides when presses count. Besides the native `disabled` there is a softer
 * off state, for loading and for a button that is disabled while focused: it stays focusable, but
 * its click handler is replaced. Focus and blur keep `hasFocus` up to date, from which each render
 * works out which state applies. The result goes through `useStyled` as one set of attributes.
 */
import type { useRender } from '@base-ui/react/use-render'
import { cva, type VariantProps } from 'class-variance-authority'
import { type FocusEvent, useState } from 'react'
import { handOnFocus } from '../handOnFocus'
import { useStyled } from '../styled'
import { Spinner } from './Spinner'

/**
 * For buttons with a visible edge: the shadow goes away while the button is pressed or off, so
 * that it looks flat.
 */
const RAISED =
  'bg-popover border-input/50 shadow-xs highlight disabled:shadow-none aria-disabled:shadow-none active:shadow-none data-pressed:shadow-none dark:bg-input/16'
/**
 * For buttons filled with a color: the light line along the upper inner edge turns dark while
 * pressed, and goes away when off.
 */
const FILLED =
  'shadow-xs inset-shadow-[0_1px_rgb(255_255_255/16%)] active:shadow-none active:inset-shadow-[0_1px_rgb(0_0_0/8%)] data-pressed:shadow-none data-pressed:inset-shadow-[0_1px_rgb(0_0_0/8%)] disabled:shadow-none disabled:inset-shadow-none aria-disabled:shadow-none aria-disabled:inset-shadow-none'

/**
 * Heights are for small screens first and shrink from `sm` on, as the default does from 36px to
 * 32px. The odd paddings leave room for the border: 11px and 1px make 12px.
 */
export const buttonVariants = cva(
  'focus-ring disabled-look touch-area control-icons inline-flex shrink-0 select-none items-center justify-center gap-2 whitespace-nowrap rounded-lg border font-medium text-base transition-[color,background-color,border-color,box-shadow] duration-100 sm:text-sm',
  {
    variants: {
      variant: {
        default: `border-primary bg-primary text-primary-foreground shadow-primary/24 hover:bg-primary/90 data-pressed:bg-primary/90 ${FILLED}`,
        secondary:
          'border-transparent bg-secondary text-secondary-foreground hover:bg-secondary/90 active:bg-secondary/80 data-pressed:bg-secondary/80',
        outline: `text-foreground hover:bg-accent/50 data-pressed:bg-accent/50 data-popup-open:bg-accent/50 dark:data-popup-open:bg-input/32 dark:data-pressed:bg-input/32 dark:hover:bg-input/32 ${RAISED}`,
        ghost:
          'border-transparent text-foreground hover:bg-accent data-popup-open:bg-accent data-pressed:bg-accent',
        link: 'border-transparent text-foreground underline-offset-4 hover:underline data-pressed:underline',
        destructive: `border-destructive bg-destructive text-white shadow-destructive/24 hover:bg-destructive/90 disabled:not-data-loading:text-foreground aria-disabled:not-data-loading:text-foreground data-pressed:bg-destructive/90 ${FILLED}`,
        'destructive-outline': `text-destructive-foreground hover:border-destructive hover:bg-destructive/4 data-pressed:border-destructive data-pressed:bg-destructive/4 dark:data-pressed:bg-destructive/24 dark:hover:bg-destructive/24 ${RAISED}`,
      },
      size: {
        default: 'h-9 px-[11px] sm:h-8',
        xs: 'h-7 gap-1 rounded-md px-[7px] text-sm [--icon-size-wide:14px] [--icon-size:16px] sm:h-6 sm:text-xs',
        sm: 'h-8 gap-1.5 px-[9px] sm:h-7',
        lg: 'h-10 px-[13px] sm:h-9',
        xl: 'h-11 px-[15px] text-lg [--icon-size-wide:18px] [--icon-size:20px] sm:h-10 sm:text-base',
        icon: 'size-9 sm:size-8',
        'icon-xs':
          'size-7 rounded-md not-in-data-[slot=input-group]:[--icon-size-wide:14px] not-in-data-[slot=input-group]:[--icon-size:16px] sm:size-6',
        'icon-sm': 'size-8 sm:size-7',
        'icon-lg': 'size-10 sm:size-9',
        'icon-xl': 'size-11 [--icon-size-wide:18px] [--icon-size:20px] sm:size-10',
      },
    },
    defaultVariants: { variant: 'default', size: 'default' },
  },
)

/**
 * The label is transparent while loading, so the spinner can't take over its color. Variants not
 * listed here use `text-foreground`.
 */
const SPINNER_COLORS: Partial<Record<NonNullable<ButtonProps['variant']>, string>> = {
  default: 'text-primary-foreground',
  destructive: 'text-white',
  secondary: 'text-secondary-foreground',
}

export type ButtonProps = useRender.ComponentProps<'button'> &
  VariantProps<typeof buttonVariants> & {
    /** Shows a spinner in place of the label, whose room stays; presses do nothing meanwhile. */
    loading?: boolean
  }

/** Where `disabled` comes while the keyboard is on it, that stays, and the button is only off until it has gone on. */
export function Button({ variant, size, loading = false, className, ...props }: ButtonProps) {
  const [hasFocus, setFocused] = useState(false)
  // Browsers don't let a disabled button keep the keyboard. If `disabled` comes while focused,
  // this is true and the button gets `aria-disabled` instead; after the blur it is false, and the
  // native `disabled` applies. A button disabled before it had focus never gets here.
  const isKept = hasFocus && props.disabled === true
  // The label is still rendered below the spinner, which lies over it, so the width stays the
  // same.
  const whileLoading = {
    'data-loading': '',
    'aria-busy': true,
    children: (
      <>
        {props.children}
        <span
          data-slot="button-loading-indicator"
          className={`absolute inset-0 flex items-center justify-center ${
            SPINNER_COLORS[variant ?? 'default'] ?? 'text-foreground'
          }`}
        >
          <Spinner />
        </span>
      </>
    ),
  }
  // `aria-disabled` only tells assistive technology and stops no click, so these cases need the
  // handler below.
  const isOff = loading || isKept || props['aria-disabled'] === true
  // The order matters, as later entries win. The caller may replace `type`, which is left out with
  // `render`, where the element may be no button. Loading replaces the children, and the off state
  // replaces `onClick`, so the caller's handler does not run and `preventDefault` also stops a
  // submit or a link.
  const attributes: useRender.ComponentProps<'button'> = {
    ...(!props.render && { type: 'button' }),
    ...props,
    ...(loading && whileLoading),
    ...(isKept && { disabled: false, 'aria-disabled': true }),
    ...(isOff && { onClick: (event) => event.preventDefault() }),
    // This and the next two handlers stand after the caller's props and replace theirs, so each
    // has to call the caller's itself.
    onFocus(event) {
      setFocused(true)
      props.onFocus?.(event)
    },
    // When the whole window loses focus, the document still names this button as active, so
    // `hasFocus` stays true and a kept button does not become natively disabled.
    onBlur(event) {
      setFocused(isStillThere(event))
      props.onBlur?.(event)
    },
    // Space presses a button on release, so only a held Enter presses again and again.
    onKeyDown(event) {
      if (event.repeat && event.key === 'Enter') event.preventDefault() // else it also presses what comes next
      props.onKeyDown?.(event)
    },
    className: [className, loading && 'select-none text-transparent hover:text-transparent']
      .filter(Boolean)
      .join(' '),
  }
  return useStyled('button', 'button', buttonVariants({ variant, size }), attributes, handOnFocus)
}

/** The whole window has lost the keyboard, and gives it back to the same control. */
const isStillThere = ({ currentTarget }: FocusEvent) => document.activeElement === currentTarget
