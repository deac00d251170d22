import { ChevronDown, Plus, Trash2 } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../controls/Button'
import { Spinner } from '../controls/Spinner'
import { Confirmation } from '../overlays/Confirmation'
import { Menu, MenuItem, MenuPopup, MenuTrigger } from '../overlays/Menu'

interface AddMenuProps {
  label: string
  /** Adds files of this computer. */
  onAdd(): void
  /** There is no room for more. */
  isFull?: boolean
  /** Something is still arriving from one of the other places. */
  isWaiting: boolean
  /** The menu's items for these places. */
  children: ReactNode
  clear: {
    /** Asks the user. */
    title: string
    /** What they lose besides the list. */
    loss?: string
    /** Of what there is to remove. */
    count: number
    disabled?: boolean
    onClear(): void
  }
}

/** Fills the list of a step from this computer or from other places, and empties it. */
export function AddMenu({ label, onAdd, isFull, isWaiting, children, clear }: AddMenuProps) {
  const { t } = useTranslation()
  const [isClearing, setClearing] = useState(false)
  const more = t('workflow.more')
  return (
    <>
      <Button
        variant="outline"
        size="sm"
        className="rounded-e-none sm:h-7"
        disabled={isFull}
        onClick={onAdd}
      >
        <Plus />
        {label}
      </Button>
      <Menu>
        <MenuTrigger
          render={
            <Button
              variant="outline"
              size="icon-sm"
              className="-ms-[7px] rounded-s-none sm:size-7"
              aria-label={more}
              title={more}
            />
          }
        >
          {isWaiting ? <Spinner /> : <ChevronDown />}
        </MenuTrigger>
        <MenuPopup align="end" className="min-w-56">
          {children}
          {clear.count > 0 && (
            <MenuItem
              variant="destructive"
              disabled={clear.disabled}
              onClick={() => setClearing(true)}
            >
              <Trash2 />
              {t('mediaPool.clearAll')}
            </MenuItem>
          )}
        </MenuPopup>
      </Menu>
      <Confirmation
        open={isClearing}
        onOpenChange={setClearing}
        title={clear.title}
        description={`${t('workflow.clearDesc', { count: clear.count })} ${clear.loss ?? ''}`}
        cancel={t('workflow.clearCancel')}
      >
        <Button
          variant="destructive"
          disabled={clear.disabled}
          onClick={() => {
            setClearing(false)
            clear.onClear()
          }}
        >
          {t('workflow.clearConfirm')}
        </Button>
      </Confirmation>
    </>
  )
}
