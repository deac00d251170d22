/*
 * Draws one finished video as a list item with its thumbnail, name and size. Playing is left to
 * the parent, while revealing the file calls the host directly with its path.
 */
import { FolderOpen } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { invokeShellReveal } from '../../app/client/ipcClient'
import { CutText } from '../../kit/content/CutText'
import { Badge } from '../../kit/controls/Badge'
import { Button } from '../../kit/controls/Button'
import { ThumbnailPlayButton } from '../../media/ThumbnailPlayButton'
import type { BatchOutput } from '../../video/batchOutputs'

interface BatchOutputRowProps {
  output: BatchOutput
  /**
   * Receives the same object that was passed in, so the parent needs no lookup.
   */
  onPreview(output: BatchOutput): void
}

/**
 * The reveal button shows just an icon, so its text is given as both tooltip and accessible name.
 */
export function BatchOutputRow({ output, onPreview }: BatchOutputRowProps) {
  const { t } = useTranslation()
  return (
    <li className="flex items-center gap-3 rounded-lg border p-1.5">
      <ThumbnailPlayButton type="video" path={output.path} onPlay={() => onPreview(output)} />
      <CutText className="min-w-0 grow text-sm">{output.name}</CutText>
      <Badge variant="secondary">{output.sizeLabel}</Badge>
      <Button
        variant="ghost"
        size="icon-sm"
        title={t('output.reveal')}
        aria-label={t('output.reveal')}
        onClick={() => invokeShellReveal(output.path)}
      >
        <FolderOpen />
      </Button>
    </li>
  )
}
