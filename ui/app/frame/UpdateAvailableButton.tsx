/*
 * Draws a sidebar entry for a known newer version, using the update state that useAppUpdate
 * provides. A click hands over to handleReopen; nothing about the update is kept here.
 */
import { Download } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useAppUpdate } from '../../client/appUpdate'
import { CutText } from '../../kit/content/CutText'
import { SidebarMenu, SidebarMenuButton, SidebarMenuItem } from '../../kit/layout/SidebarMenu'

/** Brings back the update dialog that the user has put off. */
export function UpdateAvailableButton() {
  const { t } = useTranslation()
  const { latestVersion, status, open, isInstalling, handleReopen } = useAppUpdate()
  // After an error the entry stays, so the user can still get back to the dialog.
  const isOffered = status === 'available' || status === 'error'
  // Hidden while the dialog is open or the update is being installed, since the entry would then
  // lead nowhere new. Past this line latestVersion is certain to be set for the text below.
  if (!latestVersion || !isOffered || open || isInstalling) return null
  return (
    <SidebarMenu>
      <SidebarMenuItem>
        <SidebarMenuButton
          size="lg"
          tooltip={t('update.notifyTitle')}
          className="bg-primary/8 hover:bg-primary/16"
          onClick={handleReopen}
        >
          <span className="flex narrow:hidden size-8 shrink-0 items-center justify-center rounded-md bg-primary text-primary-foreground">
            <Download className="size-4" />
          </span>
          <span className="grid min-w-0 flex-1 leading-tight">
            <CutText className="font-medium">{t('update.notifyTitle')}</CutText>
            <CutText className="text-muted-foreground text-xs">
              {t('update.banner', { version: latestVersion })}
            </CutText>
          </span>
        </SidebarMenuButton>
      </SidebarMenuItem>
    </SidebarMenu>
  )
}
