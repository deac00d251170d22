/*
 * Draws the editor's overflow menu, with a checkbox for the developer view and a link out to the
 * landing page of the open project. It keeps no state of its own for the checkbox: the value comes
 * in as a prop, and a change goes back through the callback.
 */
import { Ellipsis, LogOut } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Link } from '../../../kit/Link'
import {
  Menu,
  MenuCheckboxItem,
  MenuItem,
  MenuPopup,
  MenuSeparator,
  MenuTrigger,
} from '../../../kit/overlays/Menu'
import { useOpenProject } from '../../../project/activeProject'
import { projectLandingRoute } from '../../../project/tools'

interface EditorMenuProps {
  /**
   * The checkbox shows just this value, so the parent has to store what the callback reports, or
   * the tick won't change.
   */
  isDeveloping: boolean
  onDevelopingChange(isDeveloping: boolean): void
}

/** What is needed seldom. */
export function EditorMenu({ isDeveloping, onDevelopingChange }: EditorMenuProps) {
  const { t } = useTranslation()
  const { id } = useOpenProject()
  return (
    <Menu>
      <MenuTrigger
        render={<Button variant="ghost" size="icon" aria-label={t('videoEditor.topBar.more')} />}
      >
        <Ellipsis />
      </MenuTrigger>
      <MenuPopup align="end">
        <MenuCheckboxItem checked={isDeveloping} onCheckedChange={onDevelopingChange} closeOnClick>
          {t('videoEditor.topBar.developerView')}
        </MenuCheckboxItem>
        <MenuSeparator />
        <MenuItem render={<Link {...projectLandingRoute(id)} />}>
          <LogOut />
          {t('videoEditor.topBar.exitToProject')}
        </MenuItem>
      </MenuPopup>
    </Menu>
  )
}
