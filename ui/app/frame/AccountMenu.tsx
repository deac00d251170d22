/*
 * Draws the signed-in user's button in the sidebar and the menu that it opens, with the teams, the
 * personal pages, the settings and the way to sign out. The user comes from `useSignedIn`, and the
 * unread count from a query whose result shows both on the closed button and beside the link to
 * the notifications. Entries that lead to a screen of the application appear only if the router
 * has that route, so an area can be absent without leaving a dead link.
 */
import { useQuery } from '@tanstack/react-query'
import { Bell, ChevronsUpDown, HardDrive, LogOut, Settings, SquareUser, Users } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { hasTeamPage, myTeamQuery, openTeamPage } from '../../areas/account/teams'
import { unreadNotificationsQuery } from '../../areas/notifications/notifications'
import { CutText } from '../../kit/content/CutText'
import { Link } from '../../kit/Link'
import { SidebarMenu, SidebarMenuButton, SidebarMenuItem } from '../../kit/layout/SidebarMenu'
import { useSidebar } from '../../kit/layout/SidebarProvider'
import { UnreadBadge } from '../../kit/layout/UnreadBadge'
import { UserAvatar } from '../../kit/layout/UserAvatar'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import {
  Menu,
  MenuGroup,
  MenuItem,
  MenuLabel,
  MenuPopup,
  MenuSeparator,
  MenuTrigger,
} from '../../kit/overlays/Menu'
import type { SessionUser } from '../../online/account'
import { useSignedIn } from '../../online/signedIn'
import { TeamSwitcher } from './TeamSwitcher'

/**
 * Nothing is drawn while there is no user. The menu is a component of its own because hooks can't
 * be called conditionally: this way its queries are only mounted once someone is signed in, and
 * `UserMenu` and `UserBlock` can rely on a user.
 */
export function AccountMenu() {
  const { user } = useSignedIn()
  return user && <UserMenu user={user} />
}

function UserMenu({ user }: { user: SessionUser }) {
  const { t } = useTranslation()
  const { isMobile } = useSidebar()
  const hasRoute = useHasRoute()
  const { signOut } = useSignedIn()
  // Counts as 0 until the first answer is there, and also when the query fails without having had
  // one.
  const { data: unread = 0 } = useQuery(unreadNotificationsQuery)
  useQuery(myTeamQuery) // else the menu would grow under the pointer

  // Built anew with each drawing, as the labels follow the language and the count follows the
  // query. Only the notifications carry a count; for the others it falls back to 0 where the items
  // are drawn. The filter has to come before the drawing, because the separator below the links
  // depends on how many are left: with none of the three routes there is no separator either.
  const links = [
    { to: '/tiktok-profiles', icon: SquareUser, label: t('nav.tiktokProfiles') },
    { to: '/google-drive', icon: HardDrive, label: t('nav.googleDrive') },
    { to: '/notifications', icon: Bell, label: t('nav.notifications'), count: unread },
  ].filter(({ to }) => hasRoute(to))

  // `UserBlock` appears twice, on the button and as the heading of the popup. The popup opens
  // below the button on a narrow screen and beside it otherwise. Opening the team page may fail,
  // which is caught here and told in a toast, since nothing else waits for that promise.
  return (
    <SidebarMenu>
      <SidebarMenuItem>
        <Menu>
          <MenuTrigger render={<SidebarMenuButton size="lg" />}>
            <UserBlock user={user} />
            <UnreadBadge count={unread} />
            <ChevronsUpDown />
          </MenuTrigger>
          <MenuPopup side={isMobile ? 'bottom' : 'right'} align="end" className="min-w-64 max-w-80">
            <MenuGroup>
              <MenuLabel className="flex items-center gap-2 p-1.5 font-normal text-foreground text-sm">
                <UserBlock user={user} />
              </MenuLabel>
            </MenuGroup>
            <MenuSeparator />
            <TeamSwitcher />
            {hasTeamPage() && (
              <>
                <MenuItem
                  onClick={() =>
                    openTeamPage().catch(() => toast.error(t('account.manage.failed')))
                  }
                >
                  <Users />
                  {t('account.manage.team')}
                </MenuItem>
                <MenuSeparator />
              </>
            )}
            {links.map(({ to, icon: Icon, label, count = 0 }) => (
              <MenuItem key={to} render={<Link to={to} />}>
                <Icon />
                <span className="flex-1">{label}</span>
                <UnreadBadge count={count} />
              </MenuItem>
            ))}
            {links.length > 0 && <MenuSeparator />}
            {hasRoute('/settings') && (
              <MenuItem render={<Link to="/settings" />}>
                <Settings />
                {t('nav.settings')}
              </MenuItem>
            )}
            <MenuItem onClick={signOut}>
              <LogOut />
              {t('settings.logout')}
            </MenuItem>
          </MenuPopup>
        </Menu>
      </SidebarMenuItem>
    </SidebarMenu>
  )
}

/**
 * An empty name gives way to the general account title, hence `||` and not `??`. Without an email
 * the second line is left out, not kept blank. `min-w-0` lets the grid become narrower than its
 * text, which `CutText` needs in order to cut it.
 */
function UserBlock({ user }: { user: SessionUser }) {
  const { t } = useTranslation()
  return (
    <>
      <UserAvatar user={user} size="sm" shape="rounded" />
      <span className="grid min-w-0 flex-1 leading-tight">
        <CutText className="font-medium">{user.name || t('account.title')}</CutText>
        {user.email && <CutText className="text-muted-foreground text-xs">{user.email}</CutText>}
      </span>
    </>
  )
}
