/*
 * Shows the timeline of the scenes with a real video element beside it, so that dragging, seeking
 * and undoing can be tried. A long sample film is made once; a file picked by the user can take
 * its place. The film has to report its length before the parts are mounted, since their first
 * state is worked out from it. From then on cuts and kept range live in a list of steps, and each
 * change of the timeline or the time field adds one.
 */
import { useQuery } from '@tanstack/react-query'
import { type RefObject, useRef, useState } from 'react'
import { buildSceneSegments, type EditToolId } from '../../../../common/scenes/edits'
import { hostState } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { SampleBars } from '../../../gallery/SampleBars'
import { makeLongFilm } from '../../../gallery/sampleFiles'
import { mediaUrl } from '../../../kit/localFiles'
import { PlaybackTime } from '../../../timeline/PlaybackTime'
import { seekVideo } from '../../../timeline/player'
import { TimeField } from '../../../timeline/TimeField'
import { UndoRedoBar } from '../../../timeline/UndoRedoBar'
import { SceneTimeline } from '../timeline/SceneTimeline'

interface Scene {
  cuts?: number[]
  /** All of the same length, in place of `cuts`. */
  parts?: number
  /**
   * Start and end in seconds; without it the whole film is kept.
   */
  kept?: [number, number]
  /**
   * Times that each lie within a part to leave out.
   */
  dropped?: number[]
  clipTools?: EditToolId[][]
  disabled?: boolean
}

/**
 * Gives the parts 3 to 6, 6 to 15, 15 to 24, 24 to 24.5, 24.5 to 45 and 45 to 54. The time 20
 * drops the third. Tools are listed by part: the second has two, the fifth has one, and the last
 * has no entry. The film must be longer than 54 seconds.
 */
const EDITED: Scene = {
  cuts: [6, 15, 24, 24.5, 45],
  kept: [3, 54],
  dropped: [20],
  clipTools: [[], ['volume', 'crop'], [], [], ['speed']],
}

const SCENES: Record<string, Scene> = {
  Edited: EDITED,
  Whole: {},
  'Many parts': { parts: 600 },
  Busy: { ...EDITED, disabled: true },
}

const SAMPLE = '/clips/Váy hoa.mp4'

function Film({ path, scene }: { path: string; scene: Scene }) {
  const video = useRef<HTMLVideoElement>(null)
  // A length of 0 means that nothing is loaded yet. The parts also wait for a finite one, as a
  // video element can report infinity, which could not be divided into parts.
  const [{ duration, ...size }, setLoaded] = useState({ duration: 0, width: 0, height: 0 })
  return (
    <main className="grid gap-4 p-4">
      <h1 className="sr-only">Timeline</h1>
      {/* biome-ignore lint/a11y/useMediaCaption: it says nothing */}
      <video
        ref={video}
        src={mediaUrl(path)}
        className="mx-auto h-64 bg-black"
        onClick={({ currentTarget: player }) => (player.paused ? player.play() : player.pause())}
        onLoadedMetadata={({ currentTarget: player }) =>
          setLoaded({
            duration: player.duration,
            width: player.videoWidth,
            height: player.videoHeight,
          })
        }
      />
      {duration > 0 && Number.isFinite(duration) && (
        <Parts path={path} scene={scene} duration={duration} size={size} videoRef={video} />
      )}
    </main>
  )
}
interface PartsProps {
  path: string
  scene: Scene
  duration: number
  size: { width: number; height: number }
  videoRef: RefObject<HTMLVideoElement | null>
}

function Parts({ path, scene, duration, size, videoRef }: PartsProps) {
  const { cuts = [], parts = 1, kept = [0, duration], dropped = [] } = scene
  const { clipTools = [], disabled = false } = scene
  // Starts of equally long parts. With 600 parts in a film of 60 seconds they would be 0.1 apart.
  // The first is 0, which is no cut and is sliced off below; with the usual single part nothing
  // remains.
  const regular = Array.from({ length: parts }, (_, index) => (index * duration) / parts)
  // No scene has both cuts and parts, so the joined list is in order. This is read on mounting
  // only; later changes go through the steps.
  const [steps, setSteps] = useState([{ cuts: [...cuts, ...regular.slice(1)], kept }])
  const [at, setAt] = useState(0)
  const [selected, setSelected] = useState<number | null>(1)
  // The position stays within the list: undo is offered only above 0, redo only below the last
  // step.
  const step = steps[at] as (typeof steps)[number]
  const [rangeStart, rangeEnd] = step.kept

  // Drops the steps that were undone, then adds the new one. At position 1 of three steps, the
  // first two stay, the change becomes the third and the position 2. The patch is laid over the
  // current step, so changed cuts leave the kept range alone.
  function change(patch: Partial<typeof step>) {
    setSteps([...steps.slice(0, at + 1), { ...step, ...patch }])
    setAt(at + 1)
  }
  function seek(seconds: number) {
    if (videoRef.current) seekVideo(videoRef.current, seconds)
  }
  return (
    <>
      <div className="flex items-center gap-4">
        <UndoRedoBar
          canUndo={at > 0 && !disabled}
          canRedo={at < steps.length - 1 && !disabled}
          onUndo={() => setAt(at - 1)}
          onRedo={() => setAt(at + 1)}
        />
        <PlaybackTime videoRef={videoRef} duration={duration} />
        <TimeField
          label="Keep from"
          value={rangeStart}
          min={0}
          max={rangeEnd - 1}
          disabled={disabled}
          onCommit={(start) => change({ kept: [start, rangeEnd] })}
        />
      </div>
      <SceneTimeline
        path={path}
        size={size}
        duration={duration}
        videoRef={videoRef}
        selected={selected}
        disabled={disabled}
        rangeStart={rangeStart}
        rangeEnd={rangeEnd}
        dropped={dropped}
        clipTools={clipTools}
        cuts={step.cuts}
        segments={buildSceneSegments(step.cuts, rangeStart, rangeEnd, dropped)}
        onSeek={seek}
        onSelectScene={setSelected}
        onChangeCuts={(cuts) => change({ cuts })}
        onTrimChange={(start, end) => change({ kept: [start, end] })}
      />
      <SampleBars duration={duration} />
    </>
  )
}

/** The timeline of the scenes, with a film of its own or any file of this computer. */
export function TimelinePage() {
  // Also the key of the film, so that another path mounts it anew, with its length unknown and no
  // steps from the film before.
  const [path, setPath] = useState(SAMPLE)
  const { data: isReady } = useQuery({
    queryKey: ['long-film'],
    // Making the film is not repeated while the result is cached, as it never goes stale. Nothing
    // is drawn until it is ready.
    queryFn: () => makeLongFilm(SAMPLE),
    staleTime: Number.POSITIVE_INFINITY,
  })
  // Closing the file dialog without a choice gives no file, and the current film stays.
  function open(file?: File) {
    if (!file) return
    // The name stands in for a path, since a browser does not tell the real one. The file is
    // entered under it before the path changes, so the film finds it when it is drawn.
    hostState.files.set(file.name, { url: URL.createObjectURL(file), size: file.size })
    setPath(file.name)
  }
  return (
    isReady && (
      <Scenes scenes={SCENES}>
        {(scene) => (
          <>
            <Film key={path} path={path} scene={scene} />
            <input
              type="file"
              aria-label="Another film"
              accept="video/*"
              className="px-4"
              onChange={({ currentTarget }) => open(currentTarget.files?.[0])}
            />
          </>
        )}
      </Scenes>
    )
  )
}
