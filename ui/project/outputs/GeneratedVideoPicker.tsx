import { Check, Film } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectFile } from '../../../common/projects'
import { Button } from '../../kit/controls/Button'
import { Spinner } from '../../kit/controls/Spinner'
import { formatMegabytes } from '../../kit/format'
import {
  Dialog,
  DialogDescription,
  DialogHeader,
  DialogNotice,
  DialogPanel,
  DialogPopup,
  DialogTitle,
  DialogTrigger,
} from '../../kit/overlays/Dialog'
import { ADD_TILE_CLASS } from '../../media/AddMediaButton'
import { MediaPreviewDialog } from '../../media/MediaPreviewDialog'
import { useMediaTexts } from '../../media/mediaTexts'
import { VideoFileRow } from '../../media/VideoFileRow'
import type { OutputSource } from '../area'
import { OutputSourceEmpty, OutputSourceTabs } from './OutputSources'
import { useWorkflowOutputs } from './workflowOutputs'

interface GeneratedVideosProps {
  projectDir: string
  /** Without them the picker speaks of batch videos to add titles to. */
  sources?: readonly OutputSource[]
  /** What the caller has already. */
  addedPaths: readonly string[]
  onAdd(path: string): void
}

interface GeneratedVideoPickerProps extends GeneratedVideosProps {
  /** With both, the caller opens the dialog; otherwise there is a tile for it. */
  open?: boolean
  onOpenChange?(open: boolean): void
}

/** Offers the videos that other tools of the project have made, one by one. */
export function GeneratedVideoPicker(props: GeneratedVideoPickerProps) {
  const { open, onOpenChange, ...videos } = props
  const { t } = useTranslation()
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      {open === undefined && (
        <DialogTrigger render={<Button variant="ghost" className={ADD_TILE_CLASS} />}>
          <Film />
          {t('autoThumbnail.fromGenerated')}
        </DialogTrigger>
      )}
      <DialogPopup className="max-w-lg">
        <DialogHeader>
          <DialogTitle>
            {t(videos.sources ? 'workflowOutputs.title' : 'autoThumbnail.generatedTitle')}
          </DialogTitle>
          <DialogDescription>
            {t(videos.sources ? 'workflowOutputs.desc' : 'autoThumbnail.generatedDesc')}
          </DialogDescription>
        </DialogHeader>
        <GeneratedVideos {...videos} />
      </DialogPopup>
    </Dialog>
  )
}

const BATCH_ONLY = ['batch'] as const

function GeneratedVideos({ projectDir, sources, addedPaths, onAdd }: GeneratedVideosProps) {
  const { t } = useTranslation()
  const texts = useMediaTexts()
  const offered = sources ?? BATCH_ONLY
  const { source, chooseSource, listing, videos } = useWorkflowOutputs(projectDir, offered)
  const [previewed, setPreviewed] = useState<ProjectFile | null>(null)
  return (
    <DialogPanel className="grid gap-3">
      <OutputSourceTabs sources={offered} value={source} onChange={chooseSource} />
      {listing.isPending ? (
        <DialogNotice>
          <Spinner className="size-5" />
          {t('videoEditor.save.loading')}
        </DialogNotice>
      ) : listing.isError ? (
        <DialogNotice className="text-destructive-foreground">
          {texts.notListed}
          <Button variant="outline" size="sm" onClick={() => listing.refetch()}>
            {t('update.retry')}
          </Button>
        </DialogNotice>
      ) : videos.length > 0 ? (
        <ul className="grid grid-cols-1 gap-2">
          {videos.map((file) => (
            <VideoFileRow
              key={file.path}
              path={file.path}
              name={file.name}
              size={formatMegabytes(file.size)}
              onPreview={() => setPreviewed(file)}
            >
              <AddButton isAdded={addedPaths.includes(file.path)} onAdd={() => onAdd(file.path)} />
            </VideoFileRow>
          ))}
        </ul>
      ) : sources ? (
        <OutputSourceEmpty source={source} />
      ) : (
        <DialogNotice>{t('autoThumbnail.generatedEmpty')}</DialogNotice>
      )}
      <MediaPreviewDialog file={previewed} onClose={() => setPreviewed(null)} />
    </DialogPanel>
  )
}

function AddButton({ isAdded, onAdd }: { isAdded: boolean; onAdd(): void }) {
  const { t } = useTranslation()
  return (
    <Button variant={isAdded ? 'ghost' : 'secondary'} size="sm" disabled={isAdded} onClick={onAdd}>
      {isAdded && <Check />}
      {t(isAdded ? 'autoThumbnail.generatedSelected' : 'autoThumbnail.generatedSelect')}
    </Button>
  )
}
