/*
 * Lays out the sidebar: the fixed links on top, then the part for the projects, and at the foot
 * the update, community and account buttons. The changing parts each sit in a `FramePart` of their
 * own, so one that can't be drawn leaves its neighbours in place. The open project's id is only
 * passed through to `ProjectNav`.
 */
import { useRouter } from '@tanstack/react-router'
import { Handshake, House, ShoppingBag } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { NavGroup } from '../../kit/layout/NavGroup'
import { NavItem } from '../../kit/layout/NavItem'
import { Sidebar, SidebarContent, SidebarFooter } from '../../kit/layout/Sidebar'
import { useSidebar } from '../../kit/layout/SidebarProvider'
import { AccountMenu } from './AccountMenu'
import { CommunityButton } from './CommunityButton'
import { FramePart } from './FramePart'
import { ProjectNav } from './ProjectNav'
import { UpdateAvailableButton } from './UpdateAvailableButton'

/**
 * `as const` keeps the paths and keys as literal types; as plain strings they would no longer be
 * checked against the routes and the translations.
 */
const MAIN_NAV_ITEMS = [
  { to: '/', exact: true, icon: House, labelKey: 'nav.home' },
  { to: '/referrals', icon: Handshake, labelKey: 'nav.referrals' },
  { to: '/affiliate', icon: ShoppingBag, labelKey: 'nav.affiliate' },
] as const

/**
 * `labelKey` is taken out of each item before the rest is spread, so that `NavItem` gets the
 * translated label and not the key. The path serves as React's key and so has to be unique in the
 * list.
 */
export function AppSidebar({ projectId }: { projectId?: string }) {
  const { t } = useTranslation()
  useClosingWithLinks()
  return (
    <Sidebar>
      <nav aria-label={t('nav.navigation')} className="contents">
        <SidebarContent>
          <NavGroup label={t('nav.navigation')}>
            {MAIN_NAV_ITEMS.map(({ labelKey, ...item }) => (
              <NavItem key={item.to} {...item} label={t(labelKey)} />
            ))}
          </NavGroup>
          <FramePart>
            <ProjectNav projectId={projectId} />
          </FramePart>
        </SidebarContent>
        <SidebarFooter>
          <FramePart>
            <UpdateAvailableButton />
          </FramePart>
          <FramePart>
            <CommunityButton />
          </FramePart>
          <FramePart>
            <AccountMenu />
          </FramePart>
        </SidebarFooter>
      </nav>
    </Sidebar>
  )
}

/** In a narrow window the sidebar lies over the screen that its links lead to. */
function useClosingWithLinks() {
  // Listens to the router rather than to clicks on links, so navigation started by code, as from
  // the project switcher's menu, closes the sidebar too. `subscribe` returns its own unsubscribe
  // function, which the effect hands back as its cleanup.
  const router = useRouter()
  const { setOpenMobile } = useSidebar()
  useEffect(
    () => router.subscribe('onBeforeNavigate', () => setOpenMobile(false)),
    [router, setOpenMobile],
  )
}
