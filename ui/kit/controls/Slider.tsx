/*
 * Draws the headless slider with a track, a filled part and one thumb for each value, so the same
 * component serves a single value and a range. What the caller passes as children stands before
 * the control, within the same root.
 */
import { Slider as Headless } from '@base-ui/react/slider'
import type { ComponentProps, ReactNode } from 'react'
import { cn } from '../cn'

type SliderProps = Omit<ComponentProps<typeof Headless.Root>, 'className' | 'children'> & {
  className?: string
  /** The value as it is shown, where that is more than a number. */
  valueText?: string
  /** Drawn before the control, such as a label and the value. */
  children?: ReactNode
}

/**
 * Only the length of the result is used, to know how many thumbs to draw: 3 gives one thumb, [2,
 * 5] gives two, and without a value or a default the minimum stands in for one.
 */
const thumbsOf = ({ value, defaultValue, min = 0 }: SliderProps): readonly number[] => {
  const values = value ?? defaultValue ?? min
  return typeof values === 'number' ? [values] : values
}

/**
 * The value text is the same for every thumb, so with a range it has to make sense for each of
 * them.
 */
export function Slider({ className, valueText, children, ...props }: SliderProps) {
  // The label is taken from the root and given to each thumb, since the thumbs are what gets the
  // focus and is read out.
  const { 'aria-label': label, ...root } = props
  return (
    <Headless.Root
      thumbAlignment="edge"
      className={cn('data-[orientation=horizontal]:w-full', className)}
      {...root}
    >
      {children}
      <Headless.Control
        data-slot="slider-control"
        className="disabled-look flex touch-none select-none data-[orientation=horizontal]:w-full data-[orientation=vertical]:h-full data-[orientation=vertical]:min-h-44 data-[orientation=vertical]:flex-col"
      >
        <Headless.Track
          data-slot="slider-track"
          className="relative grow select-none rounded-full bg-input/40 forced-colors:outline data-[orientation=horizontal]:my-2 data-[orientation=vertical]:mx-2 data-[orientation=horizontal]:h-1 data-[orientation=vertical]:w-1"
        >
          <Headless.Indicator
            data-slot="slider-indicator"
            className="select-none rounded-full bg-primary"
          />
          {thumbsOf(props).map((_, index) => (
            <Headless.Thumb
              // biome-ignore lint/suspicious/noArrayIndexKey: a thumb is its place among the others
              key={index}
              index={index}
              aria-label={label}
              getAriaValueText={(value) => valueText ?? value} // else English words for the ends of a range
              data-slot="slider-thumb"
              className="block size-5 select-none rounded-full border border-input bg-white shadow-xs transition-[scale,box-shadow] has-focus-visible:outline-hidden has-focus-visible:ring-[3px] has-focus-visible:ring-ring/50 data-dragging:scale-120 sm:size-4"
            />
          ))}
        </Headless.Track>
      </Headless.Control>
    </Headless.Root>
  )
}
