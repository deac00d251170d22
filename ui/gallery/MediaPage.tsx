/*
 * Shows media pools, add tiles and video notices inside the sample application, backed by
 * generated files. MediaPage first sets the answer for the project's file list, then opens
 * SampleApp on a route whose screen is MediaSamples. That screen waits until the sample files have
 * been made and only then renders the three groups. The paths in CLIPS and VIDEOS tie it together:
 * the files are made for them, and the pools and the file list refer to them.
 */
import { useQuery } from '@tanstack/react-query'
import { useCallback, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectFiles } from '../../common/projects'
import { isVideoPoolKey, type PoolItem, type PoolKey } from '../../common/videos'
import { newPoolItems } from '../areas/videos/work/pools'
import { MediaPoolCard } from '../areas/videos/workflow/MediaPoolCard'
import { VoicePickerButton } from '../areas/voice/VoicePickerButton'
import { HeaderContent } from '../kit/content/HeaderContent'
import { baseName } from '../kit/format'
import { ADD_TILE_GRID_CLASS, AddMediaButton } from '../media/AddMediaButton'
import type { MediaKind } from '../media/mediaFiles'
import { useMediaTexts } from '../media/mediaTexts'
import { VideoProblemNotice } from '../media/VideoProblemNotice'
import type { OutputSource } from '../project/area'
import { GeneratedVideoPicker } from '../project/outputs/GeneratedVideoPicker'
import type { VideoNote } from '../project/outputs/GeneratedVideos'
import { answers } from './fakeHost'
import { Sample } from './Sample'
import { routesTo, SampleApp } from './SampleApp'
import { LONG_NAME, projects } from './sampleData'
import { makeSampleFiles } from './sampleFiles'

/**
 * The folder that the pickers are pointed at. The paths in VIDEOS are built from it, so files and
 * picker agree on the project.
 */
const PROJECT = '/home/lan/Videos/Son dưỡng'
/**
 * Thirteen paths: the long name comes first, then video_1 to video_12. The index in this list also
 * decides size and age in FILES.
 */
const VIDEOS = [LONG_NAME, ...Array.from({ length: 12 }, (_, index) => `video_${index + 1}`)].map(
  (name) => `${PROJECT}/videos/${name}.mp4`,
)
const CLIPS = ['Váy hoa mùa hè, cảnh quay ngoài trời.mp4', 'IMG_2041.MOV', 'b.mp4', 'c.mp4'].map(
  (name) => `/clips/${name}`,
)

/**
 * What the fake host answers as the project's files. Sizes grow by index, from 12,950,000 bytes
 * for the first to 26,283,332 for the thirteenth, so each row shows a different one. The time is
 * the negative index, which makes the first file the newest and keeps this order when sorted from
 * new to old.
 */
const FILES: ProjectFiles = {
  inputs: [],
  outputs: VIDEOS.map((path, index) => ({
    name: baseName(path),
    path,
    file_type: 'video',
    size: 12_950_000 + index * 1_111_111,
    modified_at: -index,
  })),
}

/**
 * Makes a pool item the way the application does and lays the given state over it. The default
 * path is there because indexing CLIPS may yield undefined as far as the types know; the cast is
 * for the same reason, as one path is expected to give one item.
 */
const item = (path = '', state?: Partial<PoolItem>) => ({
  ...(newPoolItems([path])[0] as PoolItem),
  ...state,
})

/**
 * The first pool mixes plain items, one still being normalized and three errors: two given as
 * codes and one as a raw message. Its paths for the missing file and the notes are not among those
 * handed to makeSampleFiles. vBody and aBody are left out and so appear as empty pools.
 */
const POOLS: Partial<Record<PoolKey, PoolItem[]>> = {
  vOpen: [
    item(CLIPS[0], { duration: 12.9 }),
    item(CLIPS[1], { duration: 1.44 }),
    item('/clips/a file that is gone.mp4', { duration: 4, normalizeStatus: 'normalizing' }),
    item('/clips/notes.mp4', { normalizeStatus: 'error', normalizeError: 'PROBE_FAILED' }),
    item(CLIPS[2], { duration: 0.4, normalizeStatus: 'error', normalizeError: 'TOO_SHORT' }),
    item(CLIPS[3], {
      normalizeStatus: 'error',
      normalizeError: 'FfmpegError: ffmpeg exited with code 69: Invalid data found',
    }),
  ],
  vEnd: CLIPS.slice(0, 2).map((path) => item(path, { duration: 8, normalizeStatus: 'done' })),
  aOpen: [item('/voices/Giọng nữ miền Nam.mp3', { duration: 21 })],
}

/**
 * Sets the order of the cards and includes the pools that POOLS leaves out.
 */
const POOL_KEYS = ['vOpen', 'vBody', 'vEnd', 'aOpen', 'aBody'] as const

/**
 * Renders one card for each key from a single state object. The fake Drive import resolves at once
 * and adds nothing.
 */
function Pools() {
  const { t } = useTranslation()
  const [pools, setPools] = useState(POOLS)
  // Keeps its identity between renders; the empty dependency list is fine because it works on the
  // old state passed to the setter, not on a captured one. Removing from a pool that was never
  // filled leaves it undefined, which the card gets as an empty list.
  const remove = useCallback(
    (key: PoolKey, ids: string[]) =>
      setPools((old) => ({ ...old, [key]: old[key]?.filter(({ id }) => !ids.includes(id)) })),
    [],
  )
  // Appends to the end and does not look for duplicates, so adding a path twice makes two items.
  // Reading the old state in the setter keeps both results when two additions come close together.
  const add = (key: PoolKey, paths: string[]) =>
    setPools((old) => ({
      ...old,
      [key]: [...(old[key] ?? []), ...newPoolItems(paths)],
    }))
  return POOL_KEYS.map((key) => {
    // Decides the hint text of the card and whether it offers the voice picker, which only audio
    // pools get.
    const type = isVideoPoolKey(key) ? 'video' : 'audio'
    const label = t(`workflow.tabs.${key}`)
    return (
      <div key={key} className="w-88">
        <MediaPoolCard
          driveImport={{ progress: null, failed: [], start: async () => {} }}
          poolKey={key}
          type={type}
          label={label}
          description={t(type === 'video' ? 'workflow.emptyVideoHint' : 'workflow.emptyAudio')}
          items={pools[key] ?? []}
          onRemove={remove}
          onAddFiles={add}
        >
          {type === 'audio' && (
            <VoicePickerButton name={label} onAdd={(paths) => add(key, paths)} />
          )}
        </MediaPoolCard>
      </div>
    )
  })
}

/**
 * Looked up by file name, not by path. The three entries cover the values of takenBy used here;
 * videos without an entry get undefined and so no note.
 */
const NOTES: Record<string, VideoNote> = {
  'video_1.mp4': { text: 'In the draft of @son.duong, moves over', takenBy: 'range' },
  'video_2.mp4': { text: 'Posted yesterday', takenBy: 'press' },
  'video_3.mp4': { text: 'Other account', takenBy: null },
}

/**
 * All tiles and pickers write to one list of added paths, and the pickers read it, so a video
 * added through one of them counts as added in the others.
 */
function AddTiles() {
  const [added, setAdded] = useState<string[]>([])
  const add = (paths: string[]) => setAdded((known) => [...known, ...paths])
  const tile = (type: MediaKind) => <AddMediaButton type={type} onAddFiles={add} />
  // Without arguments the sources prop is left out altogether instead of being passed as an empty
  // list, so the picker uses its own default.
  const picker = (...sources: OutputSource[]) => (
    <GeneratedVideoPicker
      projectDir={PROJECT}
      addedPaths={added}
      noteOf={({ name }) => NOTES[name]}
      onAdd={add}
      {...(sources.length > 0 && { sources })}
    />
  )
  return (
    <div className={`${ADD_TILE_GRID_CLASS} w-full`}>
      {tile('video')}
      {tile('audio')}
      {picker()}
      {picker('edited')}
      {picker('batch', 'titled')}
    </div>
  )
}

/**
 * One notice with a percentage and one without. The texts serve as keys, so they have to differ in
 * each language.
 */
function Problems() {
  const { copying, unplayable } = useMediaTexts()
  return [{ text: copying, percent: 34 }, { text: unplayable }].map((problem) => (
    <VideoProblemNotice key={problem.text} problem={problem} className="w-96" />
  ))
}

function MediaSamples() {
  // Makes the files once and keeps the outcome in the query cache. With an infinite staleTime it
  // never counts as stale, so coming back to the page while it is cached does not make them again.
  const { data: isReady } = useQuery({
    queryKey: ['sample-clips'],
    queryFn: () => makeSampleFiles([...CLIPS, ...VIDEOS, PROJECT]),
    staleTime: Number.POSITIVE_INFINITY,
  })
  // The pools and pickers are held back until their files exist. The result must be truthy for
  // that reason; if making the files fails, the screen stays empty.
  if (!isReady) return null
  return (
    <HeaderContent title="Media">
      <Sample title="MediaPoolCard, PoolItemRow">
        <Pools />
      </Sample>
      <Sample title="AddMediaButton, GeneratedVideoPicker">
        <AddTiles />
      </Sample>
      <Sample title="VideoProblemNotice">
        <Problems />
      </Sample>
    </HeaderContent>
  )
}

/** What pools and results are made of, with real videos. */
export function MediaPage() {
  // Set during render and before SampleApp is returned, so it is in place when the screens below
  // ask for files. An effect here would run after those of the children.
  answers.list_project_files = () => FILES // other pages have files of their own
  return (
    <SampleApp
      path="/projects/p1/media"
      screens={routesTo(
        MediaSamples,
        '/projects/$projectId/media',
        '/projects/$projectId/scene-workflow',
      )}
      user={null}
      projects={projects}
    />
  )
}
