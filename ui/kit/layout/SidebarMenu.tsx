/*
 * Lays out the sidebar's links as a list and draws the button within each entry.
 * `SidebarMenuButton` merges its styles and marks into whatever element `render` gives, such as a
 * link, and wraps that in a tooltip if it has one. The shrinking to an icon is done in CSS, from
 * the attributes of the surrounding sidebar; only the tooltip asks `useSidebar`.
 */
import type { useRender } from '@base-ui/react/use-render'
import { cva, type VariantProps } from 'class-variance-authority'
import type { ComponentProps } from 'react'
import { Tooltip, TooltipPopup, TooltipProvider, TooltipTrigger } from '../overlays/Tooltip'
import { useStyled } from '../styled'
import { useSidebar } from './SidebarProvider'
import { sidebarPart } from './sidebarPart'

export const SidebarMenu = sidebarPart('ul', 'menu', 'flex w-full min-w-0 flex-col gap-1 low:gap-0')
export const SidebarMenuItem = sidebarPart('li', 'menu-item', 'relative')

/**
 * In the icon form each size becomes a square of 2rem; the padding of 0.5rem on both sides leaves
 * 1rem, just the icon's `size-4`. The `lg` size drops the padding there, which leaves its content
 * the whole square.
 */
const menuButtonVariants = cva(
  'focus-ring flex w-full items-center gap-2 overflow-hidden rounded-md p-2 text-start transition-[width,height,padding] hover:bg-sidebar-accent hover:text-sidebar-accent-foreground disabled:pointer-events-none aria-disabled:pointer-events-none data-[active=true]:bg-sidebar-accent data-popup-open:bg-sidebar-accent data-[active=true]:font-medium data-[active=true]:text-sidebar-accent-foreground data-popup-open:text-sidebar-accent-foreground disabled:opacity-50 aria-disabled:opacity-50 group-data-[collapsible=icon]/sidebar:size-8! [&>span:last-child]:truncate [&>svg:not([class*="size-"])]:size-4 [&>svg]:shrink-0',
  {
    variants: {
      variant: {
        default: '',
        outline:
          'bg-background shadow-[0_0_0_1px_var(--sidebar-border)] hover:shadow-[0_0_0_1px_var(--sidebar-accent)]',
      },
      size: {
        default: 'h-8 text-sm',
        sm: 'h-7 text-xs',
        lg: 'h-12 text-sm group-data-[collapsible=icon]/sidebar:p-0!',
      },
    },
    defaultVariants: { variant: 'default', size: 'default' },
  },
)

type SidebarMenuButtonProps = useRender.ComponentProps<'button'> &
  VariantProps<typeof menuButtonVariants> & {
    /** Drawn as the place where the user is. */
    isActive?: boolean
    /** Shown while only the button's icon is in view. */
    tooltip?: string | ComponentProps<typeof TooltipPopup>
  }

export function SidebarMenuButton(props: SidebarMenuButtonProps) {
  const { isActive = false, variant, size = 'default', tooltip, ...others } = props
  const { isMobile, state } = useSidebar()
  const marks = { 'data-sidebar': 'menu-button', 'data-size': size, 'data-active': isActive }
  // `type` is set only for a real button, as `render` may give a link. The caller's props come
  // last and win over the marks.
  const button = useStyled('button', 'sidebar-menu-button', menuButtonVariants({ variant, size }), {
    ...(!props.render && { type: 'button' }),
    ...marks,
    ...others,
  })
  if (!tooltip) return button
  // The sheet shows labels even when `state` is collapsed, hence the check of `isMobile` too.
  return (
    <TooltipProvider delay={0}>
      <Tooltip disabled={state === 'expanded' || isMobile}>
        <TooltipTrigger render={button} />
        <TooltipPopup
          side="right"
          {...(typeof tooltip === 'string' ? { children: tooltip } : tooltip)}
        />
      </Tooltip>
    </TooltipProvider>
  )
}
