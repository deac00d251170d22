import { ChevronDown, HardDriveDownload, type LucideIcon, Plus } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../kit/cn'
import { Button } from '../kit/controls/Button'
import { Spinner } from '../kit/controls/Spinner'
import { labelFor } from '../kit/format'
import { Menu, MenuItem, MenuPopup, MenuTrigger } from '../kit/overlays/Menu'

export interface AddMenuProps {
  label: string
  /** The list that it fills, where there are several. */
  name?: string
  icon?: LucideIcon
  /** Nothing more is taken for now. */
  isClosed?: boolean
  driveImport: { progress: unknown; start(): void }
  /** Of the button, as that of the menu follows from it. */
  className?: string
  /** Lets the user choose files of this computer. */
  onPick(): void
  /** The other places, after Google Drive. */
  children: ReactNode
}

/** Adds files of this computer, and behind its arrow those from other places. */
export function AddMenu(props: AddMenuProps) {
  const {
    label,
    name,
    icon: Icon = Plus,
    isClosed,
    driveImport,
    className,
    onPick,
    children,
  } = props
  const { t } = useTranslation()
  const isImporting = driveImport.progress !== null
  const more = t('workflow.more')
  return (
    <>
      <Button
        variant="outline"
        size="sm"
        className={cn('rounded-e-none sm:h-7', className)}
        aria-label={labelFor(label, name)}
        disabled={isClosed}
        onClick={onPick}
      >
        <Icon />
        {label}
      </Button>
      <Menu>
        <MenuTrigger
          render={
            <Button
              variant="outline"
              size="icon-sm"
              className="-ms-[7px] rounded-s-none sm:size-7"
              aria-label={labelFor(more, name)}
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
          {children}
        </MenuPopup>
      </Menu>
    </>
  )
}
