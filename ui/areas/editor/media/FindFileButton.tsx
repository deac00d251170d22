/*
 * A small button that starts the search for one asset's file and lets it run in the background, so
 * the click itself waits for nothing.
 */
import { FileSearch } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { inBackground } from '../../../client/logging'
import { Button, type ButtonProps } from '../../../kit/controls/Button'
import { useWork } from '../../../project/work'
import type { EditorAsset } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'

interface FindFileButtonProps extends ButtonProps {
  asset: EditorAsset
}

/** Has the user show where a file is that can't be used. */
export function FindFileButton({ asset, ...props }: FindFileButtonProps) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  // Seen alone on the button, while the accessible name adds the file's name to tell several such
  // buttons apart. The caller's props are spread last and so win over the defaults, including
  // `size` and `onClick`.
  const label = t('videoEditor.lostFile.find')
  return (
    <Button
      variant="secondary"
      size="xs"
      aria-label={`${label}: ${asset.name}`}
      onClick={() => inBackground(actions.findFile(asset.id))}
      {...props}
    >
      <FileSearch />
      <span className="truncate">{label}</span>
    </Button>
  )
}
