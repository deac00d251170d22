/*
 * Lays out the editor for one video and joins its hooks to its controls. The player gives
 * duration, size and segments; the selection works on these and says which part is edited; the
 * targeting then turns that into the edits that the stage and the tool panel show and change. The
 * hooks are called in this order because each takes what the one before it gave. Changes leave
 * through the store's actions under the video's path, and come back as a new video.
 */
import { useTranslation } from 'react-i18next'
import { cropFractionAspect } from '../../../../common/scenes/crop'
import {
  type EditToolId,
  partOverrideTools,
  type SceneEdits,
} from '../../../../common/scenes/edits'
import { Skeleton } from '../../../kit/content/Skeleton'
import { Button } from '../../../kit/controls/Button'
import { baseName } from '../../../kit/format'
import { SceneTimeline } from '../timeline/SceneTimeline'
import { isLocked, type SceneVideo } from '../work/sceneVideo'
import { useSceneDetectorStore } from '../work/sceneWork'
import { PartChips } from './PartChips'
import { PlayerBar } from './PlayerBar'
import { ToolPanel } from './panels/ToolPanel'
import { TargetSwitch } from './TargetSwitch'
import { ToolSidebar } from './ToolSidebar'
import { TrimToolbar } from './TrimToolbar'
import { isCutAsFound, toTypedCuts, trimTo } from './trimming'
import { usePartSelection } from './usePartSelection'
import { usePartTargeting } from './usePartTargeting'
import { useScenePlayer } from './useScenePlayer'
import { VideoStage } from './VideoStage'

interface SceneEditorBodyProps {
  video: SceneVideo
  tool: EditToolId
  onToolChange(tool: EditToolId): void
  /** Shows another video. */
  onOpen(path: string): void
}

/** One video, its parts, and all that changes them. */
export function SceneEditorBody({ video, tool, onToolChange, onOpen }: SceneEditorBodyProps) {
  const { t } = useTranslation()
  const { state, actions } = useSceneDetectorStore()
  const { path, edits } = video
  // A locked video can still be looked at and its tools switched, but crop, timeline and tool
  // controls are turned off.
  const busy = isLocked(state, path)
  // Takes just the fields that change. The trim controls call it directly; changes made with the
  // other tools pass through the targeting first, which may aim them at one part.
  const edit = (patch: Partial<SceneEdits>) => actions.handleUpdateEdits(path, patch)
  // Expects the whole list of cut times, not the one that was added or moved.
  const changeCuts = (times: number[]) => actions.handleUpdateCuts(path, toTypedCuts(times))

  const player = useScenePlayer(video)
  const { duration, segments, size } = player
  // A lone segment counts too if it has edits of its own; otherwise the user would have no chips
  // or switch to reach them by. With one segment and no such edits, or with no segments at all,
  // this is false.
  const hasParts =
    segments.length > 1 || segments.some((part) => partOverrideTools(edits, part).length > 0)
  const selection = usePartSelection({ ...player, hasParts })
  // An index into the segments, or null while the whole video is edited. It is not the same as the
  // selected index, which can be set without editing that part on its own.
  const { editingIndex } = selection
  const target = usePartTargeting({ video, player, editingIndex, tool, onEdit: edit })
  // The preset is read for two things. With the turn and the size it gives the aspect that the
  // crop is held to. And when the crop is dragged, 'original' becomes 'custom', since the crop is
  // no longer that of the full picture, while any other preset keeps its name.
  const { cropPreset, rotate } = target.targetEdits
  // Without a length there is nothing to trim or cut, so the tools wait for it as they do for a
  // lock.
  const isOff = busy || duration === 0

  // Serves both the button and a change of the threshold.
  function detect() {
    // The selection is an index into the present segments. New cuts can put another part at that
    // place, so it is cleared before the search starts.
    selection.setSelected(null)
    actions.handleDetectOne(path)
  }

  return (
    <>
      {hasParts && (
        <PartChips
          fileName={baseName(path)}
          selected={selection.selectedIndex}
          editing={editingIndex}
          clipTools={target.clipTools}
          onFocus={selection.handleFocusSegment}
          onEdit={selection.handleEditSegment}
        />
      )}
      <div className="flex min-h-0 grow">
        <ToolSidebar video={video} tool={tool} target={target} onToolChange={onToolChange} />
        <div className="flex min-w-0 grow flex-col px-4 pb-3">
          <VideoStage
            player={player}
            edits={target.stageEdits}
            cropping={tool === 'crop'}
            lockedAspect={cropFractionAspect(cropPreset, size.width, size.height, rotate)}
            disabled={busy}
            onCropChange={(crop) =>
              target.handleEditTarget({
                crop,
                cropPreset: cropPreset === 'original' ? 'custom' : cropPreset,
              })
            }
          />
          {duration > 0 ? (
            <SceneTimeline
              path={path}
              size={size}
              duration={duration}
              videoRef={player.videoRef}
              cuts={player.cuts}
              segments={segments}
              selected={selection.selectedIndex}
              disabled={busy}
              rangeStart={player.rangeStart}
              rangeEnd={player.rangeEnd}
              dropped={edits.dropped}
              clipTools={target.clipTools}
              onSeek={player.seek}
              onSelectScene={selection.setSelected}
              onChangeCuts={changeCuts}
              onTrimChange={(start, end) => edit(trimTo(start, end, duration))}
            >
              <PlayerBar video={video} player={player} onOpen={onOpen} />
            </SceneTimeline>
          ) : (
            player.problem === null && <Skeleton className="h-[106px]" />
          )}
          <div className="flex min-h-11 items-center gap-3 pt-3">
            {tool === 'trim' ? (
              <TrimToolbar
                player={player}
                edits={edits}
                selected={selection.selectedIndex}
                disabled={isOff}
                detection={state.detections.get(path)}
                threshold={state.threshold}
                onEdit={edit}
                onChangeCuts={changeCuts}
                onThresholdChange={(threshold) => {
                  // Stored before the search is asked for, as detect hands over nothing but the
                  // path.
                  actions.handleThresholdChange(threshold)
                  // Searches again at once just when isCutAsFound holds for the video as it was
                  // drawn. Otherwise the new threshold waits until the user presses the button.
                  if (isCutAsFound(video)) detect()
                }}
                onDetect={detect}
                onCancel={() => actions.handleCancelDetection(path)}
              />
            ) : (
              <>
                {hasParts && (
                  <TargetSwitch
                    part={selection.selectedIndex ?? player.segmentIndex}
                    editing={editingIndex}
                    onEdit={selection.handleEditSegment}
                  />
                )}
                <ToolPanel
                  tool={tool}
                  edits={target.targetEdits}
                  source={size}
                  disabled={isOff}
                  onEdit={target.handleEditTarget}
                />
                {target.toolIsOwn && (
                  <Button variant="link" size="sm" disabled={busy} onClick={target.handleClearTool}>
                    {t('editWorkflow.clearOwn')}
                  </Button>
                )}
              </>
            )}
          </div>
        </div>
      </div>
    </>
  )
}
