/*
 * Lets the user add videos of the project from a dialog that stays open between additions. The
 * outer component decides who controls the dialog, the one inside it loads the outputs of the
 * chosen source, and the list shows their state or a row for each video. A click on a row hands
 * the path to the caller, and the row changes only when that path comes back in `addedPaths`.
 */
import { Check, Film } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectFile } from '../../common/projects'
import { Button } from '../kit/controls/Button'
import { Spinner } from '../kit/controls/Spinner'
import { formatMegabytes } from '../kit/format'
import {
  Dialog,
  DialogDescription,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../kit/overlays/Dialog'
import { ADD_TILE_CLASS } from './AddMediaButton'
import { MediaPreviewDialog } from './MediaPreviewDialog'
import { useMediaTexts } from './mediaTexts'
import { OutputSourceEmpty, OutputSourceTabs } from './OutputSources'
import { VideoFileRow } from './VideoFileRow'
import { type OutputSource, useWorkflowOutputs } from './workflowOutputs'

interface PickerProps {
  projectDir: string
  /** Without them the picker speaks of batch videos to add titles to. */
  sources?: readonly OutputSource[]
  /** What the caller has already. */
  addedPaths: readonly string[]
  /**
   * Called once for each click, with one path. The caller has to put it into `addedPaths`, as the
   * picker keeps no record of what was added.
   */
  onAdd(path: string): void
}

/**
 * `open` without `onOpenChange`, or the reverse, counts as neither: the picker then shows its
 * button and uses its own state.
 */
interface GeneratedVideoPickerProps extends PickerProps {
  /** With both, the caller opens the dialog; otherwise there is a button. */
  open?: boolean
  onOpenChange?(open: boolean): void
  /** Of that button. */
  className?: string
}

/** Offers the videos that other tools of the project have made, one by one. */
export function GeneratedVideoPicker(props: GeneratedVideoPickerProps) {
  const { open, onOpenChange, className = ADD_TILE_CLASS, ...picker } = props
  const { t } = useTranslation()
  const [isOpen, setOpen] = useState(false)
  const isControlled = open !== undefined && onOpenChange !== undefined
  // The way out for the dialog itself and for `onClose` of its content, so both reach whoever
  // holds the state.
  const changeOpen = isControlled ? onOpenChange : setOpen
  return (
    <>
      {!isControlled && (
        <Button variant="ghost" className={className} onClick={() => setOpen(true)}>
          <Film />
          {t('autoThumbnail.fromGenerated')}
        </Button>
      )}
      <Dialog open={isControlled ? open : isOpen} onOpenChange={changeOpen}>
        <DialogPopup className="max-w-lg">
          <DialogHeader>
            <DialogTitle>
              {t(picker.sources ? 'workflowOutputs.title' : 'autoThumbnail.generatedTitle')}
            </DialogTitle>
            <DialogDescription>
              {t(picker.sources ? 'workflowOutputs.desc' : 'autoThumbnail.generatedDesc')}
            </DialogDescription>
          </DialogHeader>
          <GeneratedVideos {...picker} onClose={() => changeOpen(false)} />
        </DialogPopup>
      </Dialog>
    </>
  )
}

/**
 * Outside the component, so that the hook and the tabs get the same array at each render.
 */
const BATCH_ONLY = ['batch'] as const

/**
 * Holds the state of an open picker: the source, through the hook, and the video being previewed.
 * Without `sources` it falls back to batch videos and a plain notice when there are none; with
 * them, the empty state may lead elsewhere and closes the picker on the way.
 */
function GeneratedVideos(props: PickerProps & { onClose(): void }) {
  const { projectDir, sources, addedPaths, onAdd, onClose } = props
  const { t } = useTranslation()
  const outputs = useWorkflowOutputs(projectDir, sources ?? BATCH_ONLY)
  // Null closes the preview, which keeps its last film by itself while it fades out.
  const [previewed, setPreviewed] = useState<ProjectFile | null>(null)
  return (
    <DialogPanel className="grid gap-3">
      <OutputSourceTabs
        sources={sources ?? BATCH_ONLY}
        value={outputs.source}
        onChange={outputs.chooseSource}
      />
      <GeneratedVideoList
        {...outputs}
        addedPaths={addedPaths}
        onAdd={onAdd}
        onPreview={setPreviewed}
        empty={
          sources ? (
            <OutputSourceEmpty source={outputs.source} onNavigate={onClose} />
          ) : (
            <Notice>{t('autoThumbnail.generatedEmpty')}</Notice>
          )
        }
      />
      <MediaPreviewDialog file={previewed} type="video" onClose={() => setPreviewed(null)} />
    </DialogPanel>
  )
}

/**
 * Taken from the return type of the hook, so that a change there shows up here when types are
 * checked.
 */
interface GeneratedVideoListProps
  extends Pick<ReturnType<typeof useWorkflowOutputs>, 'listing' | 'videos'>,
    Pick<PickerProps, 'addedPaths' | 'onAdd'> {
  onPreview(file: ProjectFile): void
  empty: ReactNode
}

/**
 * The order of the checks matters: `videos` is looked at only after loading and failure are ruled
 * out, so an empty array means that there is nothing to offer and not that the listing is still
 * under way.
 */
function GeneratedVideoList(props: GeneratedVideoListProps) {
  const { listing, videos, addedPaths, onAdd, onPreview, empty } = props
  const { t } = useTranslation()
  const texts = useMediaTexts()
  if (listing.isPending) {
    return (
      <Notice>
        <Spinner className="size-5" />
        {t('videoEditor.save.loading')}
      </Notice>
    )
  }
  if (listing.isError) {
    return (
      <Notice className="text-destructive-foreground">
        {texts.notListed}
        <Button variant="outline" size="sm" onClick={() => listing.refetch()}>
          {t('update.retry')}
        </Button>
      </Notice>
    )
  }
  // The node comes from the parent, which knows whether the caller named any sources.
  if (videos.length === 0) return empty
  return (
    <ul className="grid gap-2">
      {videos.map((file) => (
        <GeneratedVideoRow
          key={file.path}
          file={file}
          isAdded={addedPaths.includes(file.path)}
          onAdd={onAdd}
          onPreview={onPreview}
        />
      ))}
    </ul>
  )
}

/**
 * A given `className` replaces the muted colour instead of joining it, so two text colours never
 * compete; the layout classes stay in either case.
 */
const Notice = ({ className = 'text-muted-foreground', ...props }: NoticeProps) => (
  <div
    className={`flex flex-col items-center gap-4 text-balance py-8 text-center text-sm ${className}`}
    {...props}
  />
)
interface NoticeProps {
  className?: string
  children: ReactNode
}

/**
 * Rows are told apart by path: it is the key, what `onAdd` gets and what `addedPaths` is searched
 * for, by exact match.
 */
interface GeneratedVideoRowProps {
  file: ProjectFile
  isAdded: boolean
  onAdd(path: string): void
  onPreview(file: ProjectFile): void
}

/**
 * An added video gets a disabled button without a handler, so it can't be added again from here,
 * though its preview still opens.
 */
function GeneratedVideoRow({ file, isAdded, onAdd, onPreview }: GeneratedVideoRowProps) {
  const { t } = useTranslation()
  return (
    <VideoFileRow
      path={file.path}
      name={file.name}
      size={formatMegabytes(file.size)}
      onPreview={() => onPreview(file)}
    >
      {isAdded ? (
        <Button variant="ghost" size="sm" disabled>
          <Check />
          {t('autoThumbnail.generatedSelected')}
        </Button>
      ) : (
        <Button variant="secondary" size="sm" onClick={() => onAdd(file.path)}>
          {t('autoThumbnail.generatedSelect')}
        </Button>
      )}
    </VideoFileRow>
  )
}
