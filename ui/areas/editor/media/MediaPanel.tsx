/*
 * The library panel: it takes in files by drop, picker or menu, lists them in groups, and puts
 * them on the timeline or removes them. Imports end in the `arrivals` atom, from which the list
 * scrolls to the new files and then empties it. A removal goes from an item to a dialog in
 * `MediaList`, and once confirmed to `remove` in `MediaPanel`, which edits the document and finds
 * a new place for the focus. The search text lives in `mediaView`, shared with the groups.
 */
import { useAtom } from '@xstate/store-react'
import { Upload } from 'lucide-react'
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { inBackground } from '../../../client/logging'
import { buttonBeside } from '../../../kit/buttonBeside'
import { useFileDrop } from '../../../kit/canvas/FileDropZone'
import { cn } from '../../../kit/cn'
import { Button } from '../../../kit/controls/Button'
import { focusFirstControl } from '../../../kit/focusFirstControl'
import { isSameList } from '../../../kit/isSameList'
import { pickFiles } from '../../../media/mediaFiles'
import { useWork } from '../../../project/work'
import { addAssetClip, assetUsage, removeAsset } from '../document/assetClips'
import { libraryOf } from '../document/editorDocument'
import { isChoosingTemplate, mediaView } from '../work/editorView'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { IMPORTED_EXTENSIONS } from '../work/mediaFiles'
import { AddFilesMenu } from './AddFilesMenu'
import { arrivals } from './addFiles'
import { MediaGroup } from './MediaGroup'
import { MediaSearchBar } from './MediaSearchBar'
import { groupMediaAssets } from './mediaGroups'
import { type AssetRemoval, RemoveAssetDialog } from './RemoveAssetDialog'

/** Whoever means a file must not lose the clip that is selected. */
function keepClips(event: KeyboardEvent) {
  // Only handlers further up are kept from seeing the key. Its default effect isn't prevented, so
  // deleting letters in the search field still works.
  if (['Delete', 'Backspace'].includes(event.key)) event.stopPropagation()
}

/** The user's files, from which they put the video together. */
export function MediaPanel() {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  // Selects a yes or no instead of the library, so the panel needn't render again for each file
  // that comes or goes.
  const isEmpty = useEditorDocument((document) => libraryOf(document).length === 0)
  // Dropped and picked files both come through here. `arrivals` is set only after the import is
  // done, with what it resolves to.
  const add = (paths: string[]) => inBackground(actions.importFiles(paths).then(arrivals.set))
  // Shared by the drop and the picker, so that both accept the same files.
  const taken = { takes: 'media', extensions: IMPORTED_EXTENSIONS } as const
  const drop = useFileDrop({ ...taken, onFiles: add })
  const pick = async () =>
    add(await pickFiles(t('videoEditor.media.importCta'), t('videoEditor.media.title'), taken))
  const panel = useRef<HTMLElement>(null)

  // Runs after the user has confirmed. The removed item takes its buttons with it, so the focus
  // needs a new home or keyboard users would have to start over.
  function remove(id: string) {
    // The id is escaped because it goes into a selector, where a quote or a backslash would break
    // the query.
    const row = panel.current?.querySelector(`[data-asset="${CSS.escape(id)}"]`)
    // Has to be looked up before the edit, while the item is still in the page and has neighbours.
    const beside = buttonBeside(row)
    actions.edit(removeAsset, id)
    // Put off to a later task, so the focus isn't moved in the middle of the edit. Without a
    // neighbour, as after the last file, the panel's first control gets it.
    setTimeout(() => (beside ? beside.focus() : focusFirstControl(panel.current)))
  }
  return (
    <section
      ref={panel}
      aria-label={t('videoEditor.media.title')}
      className="flex h-full min-h-0 flex-col gap-3 overflow-y-auto p-3"
      onDragEnter={drop.handleDragEnter}
      onDragOver={drop.handleDragOver}
      onDragLeave={drop.handleDragLeave}
      onDrop={drop.handleDrop}
      onKeyDown={keepClips}
    >
      <header className="flex flex-wrap items-center gap-x-1.5">
        <h2 className="grow py-1 font-heading font-semibold text-sm">
          {t('videoEditor.media.title')}
        </h2>
        <AddFilesMenu onPick={pick} />
      </header>
      {isEmpty ? (
        <>
          <MediaEmptyState dragging={drop.dragging} onPick={pick} />
          <Button variant="outline" onClick={() => isChoosingTemplate.set(true)}>
            {t('videoEditor.media.useTemplate')}
          </Button>
        </>
      ) : (
        <>
          <MediaSearchBar />
          <MediaList isTarget={drop.dragging} onRemove={remove} />
        </>
      )}
    </section>
  )
}

/**
 * Stands in for the search bar and the list while the library is empty.
 */
interface MediaEmptyStateProps {
  /** Files are dragged over the panel. */
  dragging: boolean
  onPick(): void
}

/**
 * The whole area is one button that opens the picker. It handles no drops itself: those are caught
 * by the section around it, and `dragging` only changes the look.
 */
function MediaEmptyState({ dragging, onPick }: MediaEmptyStateProps) {
  const { t } = useTranslation()
  return (
    <button
      type="button"
      onClick={onPick}
      className={cn(
        'focus-ring grid justify-items-center gap-1 text-balance rounded-xl border border-input border-dashed px-4 py-10 text-center transition-colors hover:border-primary',
        dragging && 'border-primary bg-primary/8',
      )}
    >
      <span className="mb-2 grid size-11 place-items-center rounded-full bg-primary text-primary-foreground">
        <Upload className="size-5" />
        <span className="sr-only">{t('videoEditor.media.importCta')}</span>
      </span>
      <span className="font-medium text-sm">{t('videoEditor.media.emptyTitle')}</span>
      <span className="text-muted-foreground text-sm">{t('videoEditor.media.emptyHint')}</span>
    </button>
  )
}

// The document changes with each move of a drag, and the library seldom.

const isSameMap = <Key, Value>(one: Map<Key, Value>, other: Map<Key, Value>) =>
  one.size === other.size && [...one].every(([key, value]) => other.get(key) === value)

interface MediaListProps {
  /** Files are dragged over the panel. */
  isTarget: boolean
  onRemove(assetId: string): void
}

/**
 * Mounted only while the library holds files, so when all groups are empty it is the search that
 * matched nothing, and the message can name the query.
 */
function MediaList({ isTarget, onRemove }: MediaListProps) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  // Compared by contents, so moving a clip, which leaves the library as it is, doesn't render the
  // list again.
  const assets = useEditorDocument(libraryOf, isSameList)
  // Compared entry by entry, since a newly built map is never the same object as the last one,
  // even with equal counts.
  const usage = useEditorDocument(assetUsage, isSameMap)
  const { query } = useAtom(mediaView)
  // Kept apart from `isAsked`, so the dialog still has its name and number while it closes. The
  // values here are only a start, replaced before it first opens.
  const [removal, setRemoval] = useState<AssetRemoval>({ id: '', name: '', usage: 0 })
  const [isAsked, setAsked] = useState(false)
  const groups = groupMediaAssets(assets, query)
  const list = useArrivalsInSight()

  // Notes the name and the number of clips as they are when the question is asked; a file without
  // an entry in `usage` is in 0 clips. Nothing is removed until the dialog confirms.
  function askToRemove(id: string) {
    const name = assets.find((asset) => asset.id === id)?.name ?? ''
    setRemoval({ id, name, usage: usage.get(id) ?? 0 })
    setAsked(true)
  }
  return (
    <div
      ref={list}
      className={cn(
        '-mx-1 min-h-0 grow overflow-y-auto rounded-lg px-1',
        isTarget && 'bg-primary/8 outline-2 outline-primary outline-dashed -outline-offset-2',
      )}
    >
      {groups.every(({ items }) => items.length === 0) && (
        <p className="py-6 text-center text-muted-foreground text-sm">
          {t('videoEditor.media.noMatch', { query: query.trim() })}
        </p>
      )}
      {groups.map((group) => (
        <MediaGroup
          key={group.kind}
          group={group}
          usage={usage}
          onAdd={(id) => actions.edit(addAssetClip, id)}
          onRemove={askToRemove}
        />
      ))}
      <RemoveAssetDialog
        removal={removal}
        open={isAsked}
        onClose={() => setAsked(false)}
        onConfirm={onRemove}
      />
    </div>
  )
}

/** For the list, which may be long. */
function useArrivalsInSight() {
  const list = useRef<HTMLDivElement>(null)
  // The ids wait in the atom until a list is mounted, so files that fill an empty library are
  // brought into sight as well.
  const ids = useAtom(arrivals)
  useEffect(() => {
    // Emptying the atom below runs the effect again, and this ends it there.
    if (ids.length === 0) return
    // Where not all of them fit, the first ones are seen.
    for (const id of ids.toReversed()) {
      // An item that isn't in the page, for instance because the search hides it, is skipped.
      const row = list.current?.querySelector(`[data-asset="${CSS.escape(id)}"]`)
      // With a, b and c the calls go c, b, a. As `nearest` scrolls no further than needed, a is
      // sure to be in sight at the end, and the others as far as there is room.
      row?.scrollIntoView({ block: 'nearest' })
    }
    // Cleared once shown, or a list that is mounted later would jump to the same files again.
    arrivals.set([])
  }, [ids])
  return list
}
