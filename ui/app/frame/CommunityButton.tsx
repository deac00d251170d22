/*
 * Offers a button that has the host open the community's address, which comes from the online
 * configuration.
 */
import { useQuery } from '@tanstack/react-query'
import { MessagesSquare } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { invokeShellOpenUrl } from '../../client/ipcClient'
import { SidebarMenu, SidebarMenuButton, SidebarMenuItem } from '../../kit/layout/SidebarMenu'
import { appConfigQuery } from '../../online/appConfig'

export function CommunityButton() {
  const { t } = useTranslation()
  const communityUrl = useQuery(appConfigQuery).data?.communityUrl
  // While the configuration loads, after it failed, or when it names no address, there is no
  // button at all, so the click handler below always has an address to pass on.
  if (!communityUrl) return null
  return (
    <SidebarMenu>
      <SidebarMenuItem>
        <SidebarMenuButton
          tooltip={t('community.cta')}
          onClick={() => invokeShellOpenUrl(communityUrl)}
        >
          <MessagesSquare />
          <span>{t('community.cta')}</span>
        </SidebarMenuButton>
      </SidebarMenuItem>
    </SidebarMenu>
  )
}
