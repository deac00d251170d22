import { type DragEvent, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../cn'
import { getPathForFile } from '../localFiles'
import { type TakenFiles, usableFiles } from '../usableFiles'

interface FileDropOptions extends TakenFiles {
  disabled?: boolean
  /** Gets the paths of the dropped files that are taken, also from folders. */
  onFiles(paths: string[]): void
}

interface FileDropZoneProps extends FileDropOptions {
  className?: string
  overlayClassName?: string
  children: ReactNode
}

/** An area that takes files from the system's file manager. */
export function FileDropZone(props: FileDropZoneProps) {
  const { className, overlayClassName, children, ...options } = props
  const { t } = useTranslation()
  const { dragging, ...drag } = useFileDrop(options)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: every screen has a button that adds files too
    <div
      className={cn('relative', className)}
      onDragEnter={drag.handleDragEnter}
      onDragOver={drag.handleDragOver}
      onDragLeave={drag.handleDragLeave}
      onDrop={drag.handleDrop}
    >
      {children}
      {dragging && (
        <div
          className={cn(
            'pointer-events-none absolute inset-0 z-10 grid place-items-center rounded-[16px] border-2 border-primary border-dashed bg-background/85 font-medium text-primary',
            overlayClassName,
          )}
        >
          {t('workflow.dropHere')}
        </div>
      )}
    </div>
  )
}

export function useFileDrop(options: FileDropOptions) {
  const { disabled = false, onFiles } = options
  // Moving on to a child enters it before leaving its parent, so the area is left only at 0.
  const [entered, setEntered] = useState(0)
  return {
    dragging: entered > 0,
    handleDragEnter(event: DragEvent) {
      if (disabled || !carriesFiles(event)) return
      event.preventDefault()
      setEntered((count) => count + 1)
    },
    handleDragOver(event: DragEvent) {
      if (!disabled && carriesFiles(event)) event.preventDefault()
    },
    handleDragLeave(event: DragEvent) {
      if (carriesFiles(event)) setEntered((count) => Math.max(0, count - 1))
    },
    handleDrop(event: DragEvent) {
      if (!carriesFiles(event)) return
      event.preventDefault()
      setEntered(0)
      if (disabled) return
      const files = [...event.dataTransfer.files]
      const paths = usableFiles(
        files.map((file) => ({ name: file.name, path: getPathForFile(file) })),
        options,
      )
      if (paths.length > 0) onFiles(paths)
    },
  }
}

const carriesFiles = (event: DragEvent) => event.dataTransfer.types.includes('Files')
