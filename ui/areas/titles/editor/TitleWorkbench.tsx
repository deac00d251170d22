import { useTranslation } from 'react-i18next'
import type { FreeformConfig, FreeformLayer } from '../../../../common/titles/freeformConfig'
import { Skeleton } from '../../../kit/content/Skeleton'
import { PlayerControls } from '../../../timeline/PlayerControls'
import { useTimelineZoom } from '../../../timeline/timelineZoom'
import { setLayerText } from '../design/layerTexts'
import { FreeformTextsPanel } from '../panels/FreeformTextsPanel'
import type { TitleVideo } from '../titleVideo'
import { useTitleCardStore } from '../titleWork'
import { ApplyToAllControl } from './ApplyToAllControl'
import { LayerToolbar } from './LayerToolbar'
import { TitleStage } from './TitleStage'
import { TitleTimeline } from './TitleTimeline'
import type { LayerSelection } from './useLayerSelection'
import { useTitlePlayer } from './useTitlePlayer'

interface TitleWorkbenchProps {
  video: TitleVideo
  /** That of all videos. */
  design: FreeformConfig
  selection: LayerSelection
  /** Selects layers and shows their settings. */
  onPick(ids: string[]): void
}

/** One video with its title: what it says, and when. */
export function TitleWorkbench({ video, design, selection, onPick }: TitleWorkbenchProps) {
  const { t } = useTranslation()
  const { state, actions } = useTitleCardStore()
  const { selected, select } = selection
  const texts = video.content.texts ?? ''
  const own = { ...design, texts }
  const player = useTitlePlayer(video, own, selected.at(-1))
  const zoom = useTimelineZoom(player.duration)

  const write = (id: string, text: string) =>
    actions.handleContentChange({ texts: setLayerText(texts, id, text) })
  const changeDesign = (changed: FreeformConfig) =>
    actions.handleSharedConfigChange({ ...changed, texts: design.texts })
  const changeLayers = (layers: FreeformLayer[]) => changeDesign({ ...design, layers })

  return (
    <div className="flex min-w-0 grow [container-type:size]">
      <div className="flex h-full shrink-0 flex-col gap-3 p-4">
        <div className="min-h-0 grow" style={{ width: 'calc((100cqh - 5rem) * 9 / 16)' }}>
          <TitleStage
            player={player}
            design={own}
            selected={selected}
            onSelect={(ids) => (ids.length > 0 ? onPick(ids) : select(ids))}
            onChange={changeLayers}
            onWrite={write}
          />
        </div>
        <div className="flex items-center gap-2">
          <PlayerControls
            videoRef={player.videoRef}
            duration={player.duration}
            playing={player.playing}
            disabled={player.problem !== null}
            onToggle={player.togglePlay}
            canUndo={state.canUndo && !state.rendering}
            canRedo={state.canRedo && !state.rendering}
            onUndo={actions.handleUndo}
            onRedo={actions.handleRedo}
          />
        </div>
      </div>
      <div className="flex min-w-0 grow flex-col gap-5 overflow-y-auto py-4 pe-4">
        <section className="grid gap-3">
          <div className="flex items-center justify-between gap-3">
            <h2 className="truncate font-medium">
              {t('titleWorkflow.contentOf', { name: video.fileName })}
            </h2>
            <ApplyToAllControl />
          </div>
          <FreeformTextsPanel
            config={own}
            autoFocus
            onFocus={(id) => select([id])}
            onChange={write}
          />
        </section>
        <section className="grid gap-2">
          <LayerToolbar
            layers={design.layers}
            selected={selected}
            zoom={zoom}
            onPick={onPick}
            onChange={changeLayers}
          />
          {player.duration > 0 ? (
            <TitleTimeline
              path={video.path}
              player={player}
              zoom={zoom}
              design={own}
              selected={selected}
              disabled={state.rendering}
              onSelect={onPick}
              onChange={changeDesign}
            />
          ) : (
            player.problem === null && <Skeleton className="h-52" />
          )}
        </section>
      </div>
    </div>
  )
}
