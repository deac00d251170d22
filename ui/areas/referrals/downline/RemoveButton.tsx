/*
 * Puts a question between the press of the icon and the removal: the icon only opens the
 * confirmation, and only the destructive button inside it calls `onRemove`.
 */
import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { Confirmation } from '../../../kit/overlays/Confirmation'

interface RemoveButtonProps {
  /** Whom it is about. */
  member: string
  isBusy: boolean
  onRemove(): void
}

/** Asks first. */
export function RemoveButton({ member, isBusy, onRemove }: RemoveButtonProps) {
  const { t } = useTranslation()
  const [isAsking, setAsking] = useState(false)
  const label = t('collaborator.downline.remove')
  // Closes the question at once and doesn't wait for the outcome. Progress comes back through
  // `isBusy`, and an error is for the owner to show.
  const remove = () => {
    setAsking(false)
    onRemove()
  }
  return (
    <>
      <IconAction
        size="icon-sm"
        label={label}
        name={member}
        aria-disabled={isBusy}
        onClick={() => setAsking(true)}
      >
        <Trash2 />
      </IconAction>
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={label}
        subject={member}
        description={t('collaborator.downline.removeDesc')}
        cancel={t('common.cancel')}
      >
        <Button variant="destructive" onClick={remove}>
          {label}
        </Button>
      </Confirmation>
    </>
  )
}
