/*
 * Builds a scrolling box from the Base UI parts: the viewport holds the content and scrolls, and
 * both bars and the corner stand next to it in the root. Other props go to the root, while the
 * classes for the fade and the gutter go on the viewport, whose data attributes tell on which axis
 * it overflows.
 */
import { ScrollArea as Headless } from '@base-ui/react/scroll-area'
import { cn } from '../cn'
import type { PartProps } from '../styled'

type ScrollAreaProps = PartProps<typeof Headless.Root> & {
  /** Fades the edges beyond which content is hidden. */
  scrollFade?: boolean
  /** Keeps the room of the bars free, so that they never cover content. */
  scrollbarGutter?: boolean
}

/**
 * `min-h-0` lets a flex column make the area lower than its content, without which it could grow
 * instead of scrolling.
 */
export const ScrollArea = ({
  className,
  children,
  scrollFade = false,
  scrollbarGutter = false,
  ...props
}: ScrollAreaProps) => (
  <Headless.Root className={cn('flex size-full min-h-0 flex-col', className)} {...props}>
    <Headless.Viewport
      data-slot="scroll-area-viewport"
      className={cn(
        'focus-ring grow rounded-[inherit] data-has-overflow-x:overscroll-x-contain data-has-overflow-y:overscroll-y-contain',
        scrollFade && 'scroll-fade',
        scrollbarGutter && 'data-has-overflow-y:pe-2.5 data-has-overflow-x:pb-2.5',
      )}
    >
      {children}
    </Headless.Viewport>
    <ScrollBar orientation="vertical" />
    <ScrollBar orientation="horizontal" />
    <Headless.Corner data-slot="scroll-area-corner" />
  </Headless.Root>
)

/**
 * Unseen until the area is hovered or scrolled. It then shows without delay, and afterwards waits
 * 300 ms before it fades.
 */
export const ScrollBar = ({
  className,
  orientation = 'vertical',
  ...props
}: PartProps<typeof Headless.Scrollbar>) => (
  <Headless.Scrollbar
    data-slot="scroll-area-scrollbar"
    orientation={orientation}
    className={cn(
      'm-1 flex opacity-0 transition-opacity delay-300 data-[orientation=horizontal]:h-1.5 data-[orientation=vertical]:w-1.5 data-[orientation=horizontal]:flex-col data-hovering:opacity-100 data-scrolling:opacity-100 data-hovering:delay-0 data-scrolling:delay-0 data-hovering:duration-100 data-scrolling:duration-100',
      className,
    )}
    {...props}
  >
    <Headless.Thumb
      data-slot="scroll-area-thumb"
      className="relative flex-1 rounded-full bg-foreground/20 forced-colors:bg-[CanvasText]"
    />
  </Headless.Scrollbar>
)
