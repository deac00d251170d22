/*
 * Lets the user search, preview and choose made videos inside a dialog, and hands the chosen paths
 * to `onAdd`. `useWorkflowOutputs` gives the project's whole listing and the videos of the source
 * in view; these are filtered by the query, given a note and sorted into rows. `useChosenRows`
 * gets the rows that can be chosen and tells which are taken, from which the footer button has its
 * count and `add` its paths. It has to be rendered inside a Dialog, since that button closes it.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectFile } from '../../../common/projects'
import { GrowingRows } from '../../kit/content/GrowingRows'
import { Button } from '../../kit/controls/Button'
import { Input } from '../../kit/controls/Input'
import { Spinner } from '../../kit/controls/Spinner'
import { comparable } from '../../kit/format'
import { DialogClose, DialogFooter, DialogNotice, DialogPanel } from '../../kit/overlays/Dialog'
import { type ChoosableRow, useChosenRows } from '../../kit/useChosenRows'
import { MediaPreviewDialog } from '../../media/MediaPreviewDialog'
import { useMediaTexts } from '../../media/mediaTexts'
import type { OutputSource } from '../area'
import { GeneratedVideoRow } from './GeneratedVideoRow'
import { inMadeOrder } from './madeOrder'
import { OutputSourceEmpty, OutputSourceTabs } from './OutputSources'
import { findTitled, type TitledVideo } from './titledVideos'
import { useWorkflowOutputs } from './workflowOutputs'

/** What the caller knows of a video. */
export interface VideoNote {
  text: string
  /** Null when it can't be added. */
  takenBy: ChoosableRow['takenBy'] | null
}

export interface GeneratedVideosProps {
  projectDir: string
  /** Without them the picker speaks of batch videos to add titles to. */
  sources?: readonly OutputSource[]
  /** What the caller has already. */
  addedPaths: readonly string[]
  /** Is told which videos with titles were made from it. */
  noteOf?(file: ProjectFile, titled: TitledVideo[]): VideoNote | undefined
  /** Gets the videos in the order in which they were made. */
  onAdd(paths: string[]): void
}

/**
 * Stands in for absent `sources`. With one entry no tabs are drawn, and the source is set from the
 * first render without waiting for the listing.
 */
const BATCH_ONLY = ['batch'] as const

export function GeneratedVideos(props: GeneratedVideosProps) {
  const { projectDir, sources, addedPaths, noteOf, onAdd } = props
  const { t } = useTranslation()
  const texts = useMediaTexts()
  const offered = sources ?? BATCH_ONLY
  // With several sources, `source` is null and `videos` empty until a fetch has succeeded since
  // mounting, so the spinner shows even when an older list is cached.
  const { source, chooseSource, listing, videos } = useWorkflowOutputs(projectDir, offered)
  const [query, setQuery] = useState('')
  const [previewed, setPreviewed] = useState<ProjectFile | null>(null)

  // Gets the listing of all sources and not just `videos`: a titled video can lie in another
  // tool's folder, and would look deleted if it weren't in here.
  const titledFrom = findTitled(projectDir, listing.data ?? [])
  const added: VideoNote = { text: t('workflowOutputs.added'), takenBy: null }
  // What the caller has already outranks `noteOf`, which isn't asked about such a file. The sort
  // is stable, so within each group the videos keep the listing's order: if A is added, B has no
  // note and C has one with a `takenBy`, then A, B, C becomes B, C, A.
  const rows = videos
    .filter(({ name }) => comparable(name).includes(comparable(query.trim())))
    .map((file) => ({
      file,
      note: addedPaths.includes(file.path) ? added : noteOf?.(file, titledFrom(file)),
    }))
    .sort((one, other) => lateness(one.note) - lateness(other.note))
  const { taken, isAll, boxOf, onKeyDown } = useChosenRows(
    rows.flatMap(({ file, note }) => {
      // A null `takenBy` keeps the row out of the choosable ones, and further down the same null
      // gives it no checkbox. The two have to agree, as `boxOf` is asked just for rows that were
      // passed in here.
      const takenBy = note ? note.takenBy : 'all'
      return takenBy ? { id: file.path, takenBy } : []
    }),
  )
  function add() {
    // Looked up in the whole listing and not in `rows`, so a taken video counts even if the
    // present source or query doesn't show it. The listing has the newest first; `video_2.mp4` and
    // `video_1.mp4` of one batch are handed on as 1, 2.
    const chosen = listing.data?.filter(({ path }) => taken.includes(path)) ?? []
    onAdd(inMadeOrder(chosen).map(({ path }) => path))
  }
  // The order of the cases in the panel matters: an error comes before the spinner, because
  // `source` may still be null after a failed listing. `videos` isn't filtered by the query, which
  // tells a search without a match from an empty source.
  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the list in it */}
      <div className="flex min-h-0 flex-col outline-none" tabIndex={-1} onKeyDown={onKeyDown}>
        <div className="grid gap-3 px-6 pb-3 empty:hidden">
          <OutputSourceTabs sources={offered} value={source} onChange={chooseSource} />
          {videos.length > 0 && (
            <Input
              type="search"
              aria-label={t('videoEditor.media.searchPlaceholder')}
              placeholder={t('videoEditor.media.searchPlaceholder')}
              autoFocus
              value={query}
              onChange={(event) => setQuery(event.currentTarget.value)}
            />
          )}
        </div>
        <DialogPanel>
          {listing.isError ? (
            <DialogNotice className="text-destructive-foreground">
              {texts.notListed}
              <Button variant="outline" size="sm" onClick={() => listing.refetch()}>
                {t('update.retry')}
              </Button>
            </DialogNotice>
          ) : listing.isPending || !source ? (
            <DialogNotice>
              <Spinner className="size-5" />
              {t('videoEditor.save.loading')}
            </DialogNotice>
          ) : rows.length > 0 ? (
            <ul className="grid grid-cols-1 gap-2">
              <GrowingRows rows={rows} end="li">
                {({ file, note }) => (
                  <GeneratedVideoRow
                    key={file.path}
                    file={file}
                    note={note?.text}
                    box={note?.takenBy === null ? null : boxOf(file.path)}
                    onPreview={() => setPreviewed(file)}
                  />
                )}
              </GrowingRows>
            </ul>
          ) : videos.length > 0 ? (
            <DialogNotice>{t('videoEditor.media.noMatch', { query })}</DialogNotice>
          ) : sources ? (
            <OutputSourceEmpty source={source} />
          ) : (
            <DialogNotice>{t('autoThumbnail.generatedEmpty')}</DialogNotice>
          )}
        </DialogPanel>
      </div>
      {(videos.length > 0 || taken.length > 0) && (
        <DialogFooter>
          <DialogClose render={<Button disabled={taken.length === 0} />} onClick={add}>
            <Plus />
            {taken.length === 0
              ? t('tiktok.uploader.generated.add')
              : t(isAll ? 'workflowOutputs.addAll' : 'workflowOutputs.add', {
                  count: taken.length,
                })}
          </DialogClose>
        </DialogFooter>
      )}
      <MediaPreviewDialog
        file={previewed}
        files={rows.map(({ file }) => file)}
        onClose={() => setPreviewed(null)}
      />
    </>
  )
}

/** What nobody has yet comes first, and last what can't be added. */
const lateness = (note: VideoNote | undefined) => (!note ? 0 : note.takenBy ? 1 : 2)
