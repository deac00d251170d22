/*
 * Shows one finished video as a row with its name and size, a way to preview it and a button that
 * reveals the file in its folder.
 */
import { FolderOpen } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { invokeShellReveal } from '../../../client/ipcClient'
import { Button } from '../../../kit/controls/Button'
import { VideoFileRow } from '../../../media/VideoFileRow'
import type { BatchOutput } from '../batchOutputs'

interface BatchOutputRowProps {
  output: BatchOutput
  onPreview(output: BatchOutput): void
}

/**
 * The reveal button has only an icon, so the same text serves as its tooltip and as its name for
 * screen readers.
 */
export function BatchOutputRow({ output, onPreview }: BatchOutputRowProps) {
  const { t } = useTranslation()
  return (
    <VideoFileRow
      path={output.path}
      name={output.name}
      size={output.sizeLabel}
      onPreview={() => onPreview(output)}
    >
      <Button
        variant="ghost"
        size="icon-sm"
        title={t('output.reveal')}
        aria-label={t('output.reveal')}
        onClick={() => invokeShellReveal(output.path)}
      >
        <FolderOpen />
      </Button>
    </VideoFileRow>
  )
}
