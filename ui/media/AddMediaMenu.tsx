/*
 * Puts together the ways to fill the list of a step and the way to empty it. The menu only sets
 * two flags, one for the dialog of the caller's `picker` and one for the confirmation. The files
 * themselves go straight to `onAdd`, and the caller owns the list, of which only the count is
 * known here.
 */
import { Film, Mic, Trash2 } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { focusNode } from '../kit/canvas/useLeadToStep'
import { Button } from '../kit/controls/Button'
import { Confirmation } from '../kit/overlays/Confirmation'
import { MenuItem } from '../kit/overlays/Menu'
import { AddMenu, type AddMenuProps } from './AddMenu'
import { type MediaKind, pickMediaFiles } from './mediaFiles'

/**
 * `as const` keeps the keys as literal types instead of plain strings. A further `MediaKind` needs
 * an entry here, or the lookup by `type` no longer compiles.
 */
const TEXTS = {
  video: {
    add: 'workflow.addVideo',
    addMade: 'workflowOutputs.menu',
    clearTitle: 'workflow.clearTitleVideo',
  },
  audio: {
    add: 'workflow.addAudio',
    addMade: 'workflow.addFromVoice',
    clearTitle: 'workflow.clearTitleAudio',
  },
} as const

export interface AddMediaMenuProps extends Pick<AddMenuProps, 'name' | 'isClosed' | 'driveImport'> {
  type: MediaKind
  /** The step whose list it fills. */
  step: string
  /** Of the files in the list. */
  count: number
  /**
   * Gets the result of `pickMediaFiles` as it is, so an empty array must do no harm.
   */
  onAdd(paths: string[]): void
  /** The dialog that offers what other tools of the project have made. */
  picker(state: { open: boolean; onOpenChange(open: boolean): void }): ReactNode
  clear: {
    /** What the user loses besides the list. */
    loss?: string
    /**
     * Applies to the menu item and to the button that confirms, so clearing is also blocked if
     * this turns true while the dialog is open.
     */
    disabled?: boolean
    onClear(): void
  }
}

/** Fills the list of a step from this computer or from other places, and empties it. */
export function AddMediaMenu(props: AddMediaMenuProps) {
  const { type, name, step, count, isClosed, driveImport, onAdd, picker, clear } = props
  const { t } = useTranslation()
  // Both flags live here and both dialogs stand beside the menu, so that neither depends on the
  // popup staying open.
  const [isPicking, setPicking] = useState(false)
  const [isClearing, setClearing] = useState(false)
  const texts = TEXTS[type]
  return (
    <>
      <AddMenu
        label={t(texts.add)}
        name={name}
        isClosed={isClosed}
        driveImport={driveImport}
        onPick={async () => onAdd(await pickMediaFiles(type))}
      >
        <MenuItem disabled={isClosed} onClick={() => setPicking(true)}>
          {type === 'video' ? <Film /> : <Mic />}
          {t(texts.addMade)}
        </MenuItem>
        {count > 0 && (
          <MenuItem
            variant="destructive"
            disabled={clear.disabled}
            onClick={() => setClearing(true)}
          >
            <Trash2 />
            {t('mediaPool.clearAll')}
          </MenuItem>
        )}
      </AddMenu>
      {picker({ open: isPicking, onOpenChange: setPicking })}
      <Confirmation
        open={isClearing}
        onOpenChange={setClearing}
        title={t(texts.clearTitle)}
        description={`${t('workflow.clearDesc', { count })} ${clear.loss ?? ''}`}
        cancel={t('workflow.clearCancel')}
      >
        <Button
          variant="destructive"
          disabled={clear.disabled}
          onClick={() => {
            setClearing(false)
            clear.onClear()
            // `setClearing` only schedules a render, so the dialog is still there when this
            // handler runs. The timer moves the focus to a later task.
            setTimeout(() => focusNode(step)) // once the dialog has gone
          }}
        >
          {t('workflow.clearConfirm')}
        </Button>
      </Confirmation>
    </>
  )
}
