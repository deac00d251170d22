/*
 * Builds the sidebar and the parts that go into it, on the state that `useSidebar` hands down from
 * the provider. `Sidebar` picks one of three forms: a fixed block, a sheet over the page in a
 * narrow window, or a column that can collapse. The column writes its state into data attributes,
 * and the parts inside it and the page beside it restyle themselves from those in CSS.
 * `SidebarTrigger` only asks the provider to toggle, which decides whether that means the sheet or
 * the column.
 */
import { PanelLeft } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../cn'
import { ScrollArea } from '../content/ScrollArea'
import { Button, type ButtonProps } from '../controls/Button'
import { Sheet, SheetDescription, SheetHeader, SheetPopup, SheetTitle } from '../overlays/Sheet'
import { useSidebar } from './SidebarProvider'
import { sidebarPart } from './sidebarPart'

interface SidebarProps {
  side?: 'left' | 'right'
  /**
   * Both `floating` and `inset` put padding around the column. Only `floating` draws a border and
   * a shadow on it; with `inset` it is the page beside it that gets margins and round corners.
   */
  variant?: 'sidebar' | 'floating' | 'inset'
  /** What collapsing does: moves it out of the window, leaves its icons, or nothing. */
  collapsible?: 'offcanvas' | 'icon' | 'none'
  children: ReactNode
}

/**
 * Has to be rendered inside a `SidebarProvider`, even with `collapsible="none"`, since the hook
 * throws without one. That form then ignores the state, in narrow windows too.
 */
export function Sidebar(props: SidebarProps) {
  const { isMobile } = useSidebar()
  if (props.collapsible === 'none') {
    return (
      <div
        data-slot="sidebar"
        className="flex h-full w-(--sidebar-width) flex-col bg-sidebar text-sidebar-foreground"
      >
        {props.children}
      </div>
    )
  }
  return isMobile ? <SidebarSheet {...props} /> : <SidebarColumn {...props} />
}

/**
 * Follows `openMobile`, not the column's `state`, and makes no use of `variant` or `collapsible`:
 * the sheet shows its content in full even while the column is remembered as collapsed.
 */
function SidebarSheet({ side = 'left', children }: SidebarProps) {
  const { t } = useTranslation()
  const { openMobile, setOpenMobile } = useSidebar()
  return (
    <Sheet open={openMobile} onOpenChange={setOpenMobile}>
      <SheetPopup
        side={side}
        showCloseButton={false}
        data-slot="sidebar"
        data-sidebar="sidebar"
        data-mobile="true"
        className="max-w-72 bg-sidebar text-sidebar-foreground"
      >
        <SheetHeader className="sr-only">
          <SheetTitle>{t('sidebar.title')}</SheetTitle>
          <SheetDescription>{t('sidebar.description')}</SheetDescription>
        </SheetHeader>
        <div className="flex size-full flex-col">{children}</div>
      </SheetPopup>
    </Sheet>
  )
}

/**
 * Shared by the gap and the container, so that the page moves in step with the column.
 */
const SLIDING = 'transition-[left,right,width] duration-200 ease-linear'

/**
 * Two boxes make the column: an empty gap in the layout keeps the width free, and the fixed
 * container lies over it with the content. Their widths have to change together. The outer
 * element's `peer` class is what `SidebarInset` reads, so the page must come after the sidebar as
 * its sibling.
 */
function SidebarColumn(props: SidebarProps) {
  const { side = 'left', variant = 'sidebar', collapsible = 'offcanvas', children } = props
  const { state } = useSidebar()
  // False while expanded, otherwise the way of collapsing. `data-collapsible` is thus empty in an
  // expanded sidebar, and the `collapsible=icon` styles of the parts apply only once it has
  // shrunk.
  const collapsed = state === 'collapsed' && collapsible
  // Moved out of the window, the content is still in the document; `inert` keeps the keyboard and
  // screen readers out of it.
  const isAway = collapsed === 'offcanvas'
  const isPlain = variant === 'sidebar'
  return (
    <div
      data-slot="sidebar"
      data-state={state}
      data-collapsible={collapsed || ''}
      data-variant={variant}
      data-side={side}
      className="group/sidebar peer text-sidebar-foreground"
    >
      <div
        data-slot="sidebar-gap"
        className={cn(
          'w-(--sidebar-width)',
          SLIDING,
          isAway && 'w-0',
          collapsed === 'icon' &&
            (isPlain ? 'w-(--sidebar-width-icon)' : 'w-[calc(var(--sidebar-width-icon)+1rem)]'),
        )}
      />
      <div
        data-slot="sidebar-container"
        inert={isAway}
        className={cn(
          'fixed inset-y-0 z-10 w-(--sidebar-width)',
          SLIDING,
          side === 'left' && (isAway ? 'left-[calc(-1*var(--sidebar-width))]' : 'left-0'),
          side === 'right' && (isAway ? 'right-[calc(-1*var(--sidebar-width))]' : 'right-0'),
          isPlain ? (side === 'left' ? 'border-r' : 'border-l') : 'p-2',
          collapsed === 'icon' &&
            (isPlain ? 'w-(--sidebar-width-icon)' : 'w-[calc(var(--sidebar-width-icon)+1rem+2px)]'),
        )}
      >
        <div
          data-slot="sidebar-inner"
          data-sidebar="sidebar"
          className={cn(
            'flex size-full flex-col bg-sidebar',
            variant === 'floating' && 'rounded-lg border border-sidebar-border shadow-sm',
          )}
        >
          {children}
        </div>
      </div>
    </div>
  )
}

export function SidebarTrigger({ onClick, className, ...props }: ButtonProps) {
  const { t } = useTranslation()
  const { toggleSidebar } = useSidebar()
  return (
    <Button
      data-slot="sidebar-trigger"
      data-sidebar="trigger"
      variant="ghost"
      size="icon"
      className={cn('size-7 sm:size-7', className)}
      onClick={(event) => {
        // The caller's handler runs first and can't hold back the toggle. As `onClick` is taken
        // out of `props`, the spread below doesn't replace this handler.
        onClick?.(event)
        toggleSidebar()
      }}
      {...props}
    >
      <PanelLeft />
      <span className="sr-only">{t('sidebar.toggle')}</span>
    </Button>
  )
}

/** The page beside the sidebar. */
export const SidebarInset = ({ className, ...props }: ComponentProps<'main'>) => (
  <main
    data-slot="sidebar-inset"
    className={cn(
      'relative flex min-w-0 flex-1 flex-col bg-background',
      'md:peer-data-[variant=inset]:m-2 md:peer-data-[variant=inset]:rounded-xl md:peer-data-[variant=inset]:shadow-sm',
      'md:peer-data-[variant=inset]:peer-data-[state=expanded]:peer-data-[side=left]:ml-0 md:peer-data-[variant=inset]:peer-data-[state=expanded]:peer-data-[side=right]:mr-0',
      className,
    )}
    {...props}
  />
)

const ContentColumn = sidebarPart('div', 'content', 'flex min-h-full flex-col gap-1')

/**
 * Takes the height that the sidebar's other parts leave, and scrolls within it, with the scrollbar
 * hidden.
 */
export const SidebarContent = (props: ComponentProps<typeof ContentColumn>) => (
  <ScrollArea scrollFade className="flex-1 **:data-[slot=scroll-area-scrollbar]:hidden">
    <ContentColumn {...props} />
  </ScrollArea>
)

export const SidebarFooter = sidebarPart('div', 'footer', 'flex flex-col gap-2 p-2')
export const SidebarGroup = sidebarPart(
  'div',
  'group',
  'relative flex w-full flex-col p-2 low:py-1',
)
export const SidebarGroupContent = sidebarPart('div', 'group-content', 'w-full text-sm')
/**
 * In the icon form the negative margin equals the label's own height, `-mt-8` against `h-8`, so
 * the links below slide up into its place while it fades.
 */
export const SidebarGroupLabel = sidebarPart(
  'div',
  'group-label',
  'flex h-8 shrink-0 items-center gap-2 px-2 font-medium text-sidebar-foreground/72 text-xs transition-[margin,opacity] duration-200 ease-linear group-data-[collapsible=icon]/sidebar:-mt-8 group-data-[collapsible=icon]/sidebar:opacity-0',
)
