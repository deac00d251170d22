import { ChevronDown, Film, HardDriveDownload, Mic, Plus, Trash2 } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { focusNode } from '../kit/canvas/useLeadToStep'
import { Button } from '../kit/controls/Button'
import { Spinner } from '../kit/controls/Spinner'
import { Confirmation } from '../kit/overlays/Confirmation'
import { Menu, MenuItem, MenuPopup, MenuTrigger } from '../kit/overlays/Menu'
import { type MediaKind, pickMediaFiles } from './mediaFiles'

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

export interface AddMediaMenuProps {
  type: MediaKind
  /** The step whose list it fills. */
  step: string
  /** Of the files in the list. */
  count: number
  /** It takes no more files for now. */
  isClosed?: boolean
  driveImport: { progress: unknown; start(): void }
  onAdd(paths: string[]): void
  /** The dialog that offers what other tools of the project have made. */
  picker(state: { open: boolean; onOpenChange(open: boolean): void }): ReactNode
  clear: {
    /** What the user loses besides the list. */
    loss?: string
    disabled?: boolean
    onClear(): void
  }
}

/** Fills the list of a step from this computer or from other places, and empties it. */
export function AddMediaMenu(props: AddMediaMenuProps) {
  const { type, step, count, isClosed, driveImport, onAdd, picker, clear } = props
  const { t } = useTranslation()
  const [isPicking, setPicking] = useState(false)
  const [isClearing, setClearing] = useState(false)
  const isImporting = driveImport.progress !== null
  const texts = TEXTS[type]
  const more = t('workflow.more')
  return (
    <>
      <Button
        variant="outline"
        size="sm"
        className="rounded-e-none sm:h-7"
        disabled={isClosed}
        onClick={async () => onAdd(await pickMediaFiles(type))}
      >
        <Plus />
        {t(texts.add)}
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
          {isImporting ? <Spinner /> : <ChevronDown />}
        </MenuTrigger>
        <MenuPopup align="end" className="min-w-56">
          <MenuItem disabled={isClosed || isImporting} onClick={driveImport.start}>
            <HardDriveDownload />
            {t('workflow.addFromDrive')}
          </MenuItem>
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
        </MenuPopup>
      </Menu>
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
            setTimeout(() => focusNode(step)) // once the dialog has gone
          }}
        >
          {t('workflow.clearConfirm')}
        </Button>
      </Confirmation>
    </>
  )
}
