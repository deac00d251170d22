/*
 * Switches the grid and the margins of the player on and off. Both checkboxes show what playerLook
 * holds and write back through changePlayerLook, each passing only its own field. PreviewGuides
 * reads the same atom and draws the lines, so the menu needs no link to it.
 */
import { useAtom } from '@xstate/store-react'
import { Grid3x3 } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Menu, MenuCheckboxItem, MenuPopup, MenuTrigger } from '../../../kit/overlays/Menu'
import { changePlayerLook, playerLook } from '../work/editorView'

/** Lines that help to place things. */
export function PlayerViewMenu() {
  const { t } = useTranslation()
  // The trigger looks pressed as soon as one of the two is on, so the user can tell that lines are
  // shown while the menu is closed.
  const { hasGrid, hasMargins } = useAtom(playerLook)
  const label = t('videoEditor.player.viewOptions')
  return (
    <Menu>
      <MenuTrigger
        render={<Button variant={hasGrid || hasMargins ? 'secondary' : 'ghost'} size="icon-sm" />}
        aria-label={label}
        title={label}
      >
        <Grid3x3 />
      </MenuTrigger>
      <MenuPopup side="top">
        <MenuCheckboxItem
          checked={hasGrid}
          onCheckedChange={(next) => changePlayerLook({ hasGrid: next })}
        >
          {t('videoEditor.player.grid')}
        </MenuCheckboxItem>
        <MenuCheckboxItem
          checked={hasMargins}
          onCheckedChange={(next) => changePlayerLook({ hasMargins: next })}
        >
          {t('videoEditor.player.safeMargins')}
        </MenuCheckboxItem>
      </MenuPopup>
    </Menu>
  )
}
