/*
 * Puts a menu over the tile of a saved design, to share it or stop sharing it, and to delete it.
 * Sharing is sent at once, while deleting first opens a confirmation. Both go through
 * useTemplateChange, each with its own mutation and its own key for the error text.
 */
import { EllipsisVertical, Trash2, Users } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { Menu, MenuItem, MenuPopup, MenuTrigger } from '../../../kit/overlays/Menu'
import { deleteTitleTemplate, type SavedTitleTemplate, shareTitleTemplate } from './savedTemplates'
import { useTemplateChange } from './useSavedTitleTemplates'

/** What the user can do with a design of their own. */
export function SavedTemplateMenu({ template }: { template: SavedTitleTemplate }) {
  const { id, name, shared } = template
  const { t } = useTranslation()
  // Set by the menu item and cleared by either answer. The confirmation stands beside the menu and
  // not inside its popup, so it doesn't depend on the popup staying open.
  const [isAsking, setAsking] = useState(false)
  // The new value is the opposite of what the template held when rendered: a shared design is sent
  // with shared as false. The label of the menu item follows the same value.
  const sharing = useTemplateChange(shareTitleTemplate, 'shareError')
  const removal = useTemplateChange(deleteTitleTemplate, 'deleteError')
  return (
    <>
      <Menu>
        <MenuTrigger
          aria-label={`${t('titleWorkflow.saved.more')}: ${name}`}
          render={
            <Button
              variant="secondary"
              size="icon-xs"
              className="absolute end-[calc(50%-50px)] top-2.5"
            />
          }
        >
          <EllipsisVertical />
        </MenuTrigger>
        <MenuPopup align="start">
          <MenuItem onClick={() => sharing.mutate({ id, shared: !shared })}>
            <Users />
            {t(shared ? 'titleWorkflow.saved.unshare' : 'titleWorkflow.saved.share')}
          </MenuItem>
          <MenuItem variant="destructive" onClick={() => setAsking(true)}>
            <Trash2 />
            {t('titleWorkflow.saved.delete')}
          </MenuItem>
        </MenuPopup>
      </Menu>
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={t('titleWorkflow.saved.deleteTitle', { name })}
        description={t('titleWorkflow.saved.deleteDesc')}
        cancel={t('titleWorkflow.saved.keep')}
      >
        <Button
          variant="destructive"
          onClick={() => {
            // Closes the confirmation without waiting for the answer, so a failure can't be shown
            // in it and is left to the mutation with its deleteError key.
            setAsking(false)
            removal.mutate(id)
          }}
        >
          {t('titleWorkflow.saved.delete')}
        </Button>
      </Confirmation>
    </>
  )
}
