/*
 * Wires the general menu for adding videos to the draft of the chosen account. The menu gets the
 * paths already in the draft and a function that gives each file its note, and what is picked or
 * cleared goes back through the shared actions. Picks are sent with evenPosted set, because the
 * notes let a posted video be pressed.
 */
import { useTranslation } from 'react-i18next'
import type { ProjectFile } from '../../../../common/projects'
import { AddVideosMenu } from '../../../project/outputs/AddVideosMenu'
import type { VideoNote } from '../../../project/outputs/GeneratedVideos'
import type { TitledVideo } from '../../../project/outputs/titledVideos'
import type { DriveImport } from '../../drive/useDriveImport'
import { sourceKeyOfFile } from '../work/postedVideos'
import { useTikTokWork } from '../work/tiktokWork'
import { OTHER_WORKFLOWS, useOutWithTitle } from './outWithTitle'
import { useAccountName } from './useAccountName'
import { useActiveDraft } from './useActiveDraft'

interface AddTikTokVideosProps {
  /** There is no account that could post them. */
  isClosed: boolean
  driveImport: DriveImport
  onAdd(paths: string[]): void
}

/** Adds videos to what the chosen account is to post, each of which says whether somebody has it already. */
export function AddTikTokVideos(props: AddTikTokVideosProps) {
  const { actions } = useTikTokWork()
  const { profileId, videos } = useActiveDraft()
  return (
    <AddVideosMenu
      {...props}
      paths={videos.map(({ path }) => path)}
      sources={OTHER_WORKFLOWS}
      noteOf={useNotes(profileId)}
      onPick={(paths) => actions.addVideos(profileId, paths, { evenPosted: true })}
      clear={{ onClear: () => actions.clearVideos(profileId) }}
    />
  )
}

/**
 * The hooks run once here, and the function that is returned calls none, so it can be used for any
 * number of files.
 */
function useNotes(profileId: string) {
  const { t } = useTranslation()
  const { placeOf } = useTikTokWork()
  const nameOf = useAccountName()
  const isOutWithTitle = useOutWithTitle()

  return (file: ProjectFile, titled: TitledVideo[]): VideoNote | undefined => {
    // The place is asked for by the path together with a key made from the file, not by the path
    // alone.
    const place = placeOf(profileId, { path: file.path, sourceKey: sourceKeyOfFile(file) })
    if (place.kind === 'posted') {
      const name = nameOf(place.profileId)
      return { text: t('tiktok.uploader.generated.posted', { name }), takenBy: 'press' }
    }
    if (place.kind === 'taken') {
      return { text: t('tiktok.uploader.generated.taken'), takenBy: null }
    }
    // This comes before the check for other drafts on purpose. A video that is out with a title
    // and also lies in another draft gets this note and is taken by a press, where the last case
    // would let a range take it.
    if (isOutWithTitle(titled)) {
      return { text: t('tiktok.uploader.generated.titled'), takenBy: 'press' }
    }
    // What is left has no claim on it and needs no note.
    if (place.kind !== 'otherDraft') return undefined
    const name = nameOf(place.profileId)
    return { text: t('tiktok.uploader.generated.movesOver', { name }), takenBy: 'range' }
  }
}
