import {
  type ComponentProps,
  createContext,
  type SetStateAction,
  useContext,
  useEffect,
  useEffectEvent,
  useState,
} from 'react'
import { cn } from '../cn'
import { useMediaQuery } from './mediaQuery'

interface SidebarState {
  /** The window is too narrow for a column: the sidebar is a sheet over the page. */
  isMobile: boolean
  open: boolean
  setOpen(open: SetStateAction<boolean>): void
  /** The sheet's own state; the column's isn't touched by it. */
  openMobile: boolean
  setOpenMobile(open: boolean): void
  state: 'expanded' | 'collapsed'
  toggleSidebar(): void
}

const SidebarContext = createContext<SidebarState | null>(null)

export function useSidebar(): SidebarState {
  const sidebar = useContext(SidebarContext)
  if (!sidebar) throw new Error('useSidebar must be used within a SidebarProvider.')
  return sidebar
}

const COOKIE_LIFETIME_MS = 604_800_000

/** Without a cookie store, or when it refuses, nothing is remembered. */
const rememberOpen = (open: boolean) =>
  window.cookieStore
    ?.set({
      name: 'sidebar_state',
      value: String(open),
      path: '/',
      expires: Date.now() + COOKIE_LIFETIME_MS,
    })
    .catch(() => {})

type SidebarProviderProps = ComponentProps<'div'> & {
  defaultOpen?: boolean
  /** Given together with `onOpenChange` by a caller that keeps the state itself. */
  open?: boolean
  onOpenChange?(open: boolean): void
}

/** The row that holds a sidebar and the page beside it. */
export function SidebarProvider(props: SidebarProviderProps) {
  const { defaultOpen = true, open: givenOpen, onOpenChange, className, ...row } = props
  const isMobile = useMediaQuery('max-md')
  const [openMobile, setOpenMobile] = useState(false)
  const [ownOpen, setOwnOpen] = useState(defaultOpen)
  const open = givenOpen ?? ownOpen
  if (!isMobile && openMobile) setOpenMobile(false) // else it would come back by itself

  const setOpen = (value: SetStateAction<boolean>) => {
    const next = typeof value === 'function' ? value(open) : value
    if (onOpenChange) onOpenChange(next)
    else setOwnOpen(next)
    rememberOpen(next)
  }
  const toggleSidebar = () => (isMobile ? setOpenMobile(!openMobile) : setOpen(!open))

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'b' || !(event.ctrlKey || event.metaKey)) return
    event.preventDefault()
    toggleSidebar()
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    addEventListener('keydown', listener)
    return () => removeEventListener('keydown', listener)
  }, [])

  const state = open ? 'expanded' : 'collapsed'
  return (
    <SidebarContext
      value={{ isMobile, open, setOpen, openMobile, setOpenMobile, state, toggleSidebar }}
    >
      <div
        data-slot="sidebar-wrapper"
        className={cn(
          'flex min-h-svh w-full [--sidebar-width-icon:3rem] [--sidebar-width:16rem] narrow:[--sidebar-width:13rem] has-data-[variant=inset]:bg-sidebar',
          className,
        )}
        {...row}
      />
    </SidebarContext>
  )
}
