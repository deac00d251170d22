/*
 * Styles the Base UI tabs, which keep track of the active tab and link each tab to its panel.
 * `TabsList` adds one indicator after the tabs that slides to the active one, and its variant sets
 * the look of both list and indicator.
 */
import { Tabs as Headless } from '@base-ui/react/tabs'
import { cn } from '../cn'
import { type PartProps, styled } from '../styled'

export const Tabs = styled(
  Headless.Root,
  'tabs',
  'flex flex-col gap-2 data-[orientation=vertical]:flex-row',
)

/**
 * Base UI measures the active tab and sets these variables. The indicator starts in the lower left
 * corner of the list and is moved right and up from there, so a change of tab is a transition.
 */
const INDICATOR =
  'absolute bottom-0 left-0 h-(--active-tab-height) w-(--active-tab-width) translate-x-(--active-tab-left) -translate-y-(--active-tab-bottom) transition-[width,height,translate] duration-200 ease-in-out'

/**
 * The default indicator lies behind the labels with `-z-1`. It needs `isolate` on the list,
 * without which it could slip behind the background of the list too. The underline lies on top,
 * and is 2px thick across the direction of the tabs.
 */
const LOOKS = {
  default: {
    list: 'rounded-lg bg-muted p-0.5 text-muted-foreground/72',
    indicator: '-z-1 rounded-md bg-card shadow-sm dark:bg-input/50',
  },
  underline: {
    list: 'data-[orientation=horizontal]:py-1 data-[orientation=vertical]:px-1 *:data-[slot=tabs-tab]:hover:bg-accent',
    indicator:
      'z-10 bg-primary data-[orientation=horizontal]:h-0.5 data-[orientation=vertical]:w-0.5 data-[orientation=horizontal]:translate-y-px data-[orientation=vertical]:-translate-x-px',
  },
}

type TabsListProps = PartProps<typeof Headless.List> & {
  variant?: keyof typeof LOOKS
}

export const TabsList = ({ variant = 'default', className, children, ...props }: TabsListProps) => (
  <Headless.List
    data-slot="tabs-list"
    className={cn(
      'relative isolate flex w-fit items-center gap-0.5 text-muted-foreground data-[orientation=vertical]:flex-col',
      LOOKS[variant].list,
      className,
    )}
    {...props}
  >
    {children}
    <Headless.Indicator
      data-slot="tab-indicator"
      className={cn(INDICATOR, LOOKS[variant].indicator)}
    />
  </Headless.List>
)

export const TabsTab = styled(
  Headless.Tab,
  'tabs-tab',
  'focus-ring disabled-look control-icons flex h-9 shrink-0 grow cursor-pointer items-center justify-center gap-1.5 whitespace-nowrap rounded-md border border-transparent px-[9px] font-medium text-base outline-none transition-colors hover:text-muted-foreground data-active:text-foreground data-[orientation=vertical]:w-full data-[orientation=vertical]:justify-start sm:h-8 sm:text-sm',
)

export const TabsContent = styled(Headless.Panel, 'tabs-content', 'flex-1 outline-none')
