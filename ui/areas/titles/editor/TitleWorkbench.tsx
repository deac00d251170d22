/*
 * Brings together what belongs to one video: the stage and player on the left, the texts, tools
 * and timeline on the right. The design is shared by the videos, while the texts come from the
 * video, and the two are joined here for drawing. Changes part again on the way back: layers and
 * times go to `change`, texts to `handleContentChange`. Freeform titles are drawn and written by
 * layer, other templates by their own fields, so most choices below turn on `isFree`. The parent
 * keeps the selection and decides which video is open.
 */
import { ArrowRight, Check } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Skeleton } from '../../../kit/content/Skeleton'
import { Button } from '../../../kit/controls/Button'
import { PlayerControls } from '../../../timeline/PlayerControls'
import { useTimelineZoom } from '../../../timeline/timelineZoom'
import { ZoomControls } from '../../../timeline/ZoomControls'
import { captionsOf } from '../clips/clipBatch'
import { hasCustomText, setLayerText } from '../design/layerTexts'
import { FixedTextsPanel } from '../panels/FixedTextsPanel'
import { FreeformTextsPanel } from '../panels/FreeformTextsPanel'
import { TimeLimitHint } from '../panels/TimingFields'
import { hasOwnTitle } from '../work/fixedTexts'
import { videoConfig } from '../work/titleBatch'
import { contentKeysOf, isFreeform } from '../work/titleTemplates'
import type { TitleVideo } from '../work/titleVideo'
import { useTitleCardStore } from '../work/titleWork'
import { timedFor } from '../work/videoTimes'
import { ApplyToAllControl } from './ApplyToAllControl'
import { ClipToolbar } from './clips/ClipToolbar'
import { useTextClips } from './clips/useTextClips'
import { LayerToolbar } from './LayerToolbar'
import type { TitleSection } from './TitleSections'
import { TitleStage } from './TitleStage'
import { TitleTimeline } from './TitleTimeline'
import { useTitleDesign } from './useTitleDesign'
import { useTitlePlayer } from './useTitlePlayer'
import { useVideoKeys, VIDEO_KEYS } from './useVideoKeys'

interface TitleWorkbenchProps {
  video: TitleVideo
  section: TitleSection
  /**
   * Selects without opening other settings. Focusing a text field uses this, so that the section
   * the user has open stays.
   */
  selected: string[]
  onSelect(ids: string[]): void
  /** Selects as well, and shows the settings of what is selected. */
  onPick(ids: string[]): void
  /** The user has opened the video to write. */
  isWriting: boolean
  /** Shows another video. */
  onOpen(path: string): void
  /** The user goes on writing in the next video, or in the one before. */
  onGo(way: 1 | -1): void
  /** Closes the editor. */
  onDone(): void
}

/** One video with its title: what it says, and when. */
export function TitleWorkbench(props: TitleWorkbenchProps) {
  // `selected` is in the order of selection as the parent gives it; the last one is what the
  // player here and the settings beside take as the current layer.
  const { video, section, selected, onSelect, onPick, onOpen } = props
  const { t } = useTranslation()
  const { state, actions } = useTitleCardStore()
  const { design, change } = useTitleDesign()
  const texts = video.content.texts ?? ''
  // The shared design with the texts of this video, for drawing only. Passing it to `change` would
  // write the words of one video into the design of the others.
  const own = { ...design, texts }
  // Made from the shared settings and this video, then fitted to its length. The panel for fixed
  // texts and the preview use it, so they show the times as this video has them.
  const config = timedFor(videoConfig(state.sharedConfig, video), video.durationSec)
  const title = { templateId: state.templateId, config }
  const isFree = isFreeform(config)
  // Decides whether the text can be applied to the other videos. A freeform title needs a text of
  // its own in some layer; another template must have fields for content at all, and this video
  // must have filled them.
  const isWritten = isFree
    ? hasCustomText(own)
    : contentKeysOf(state.templateId).length > 0 && hasOwnTitle(state.templateId, config)
  const clip = useTextClips().selected
  const player = useTitlePlayer(video, own, selected.at(-1))
  const { duration, problem } = player
  // Held here because the zoom controls and the timeline are drawn in different places and must
  // share it.
  const zoom = useTimelineZoom(duration)
  // Compared by identity, so `video` has to be the very object from `state.videos`. Of three
  // videos the first two lead on and the third ends the editing; a single video is the last one at
  // once.
  const isLast = video === state.videos.at(-1)
  // Shared by the button and the key, so that both close the editor after the last video.
  const goOn = () => (isLast ? props.onDone() : props.onGo(1))
  // Only the way forward can end the editing. Backward from the first video, the parent looks for
  // index 0 - 1 = -1, finds nothing and stays where it is.
  const place = useVideoKeys((way) => (way === 1 ? goOn() : props.onGo(way)))
  // `setLayerText` builds the new texts from those of this drawing and replaces one entry, so the
  // other layers keep what they say. The stage and the text panel both write through here, which
  // keeps them showing the same words.
  const write = (id: string, text: string) =>
    actions.handleContentChange({ texts: setLayerText(texts, id, text) })
  // Serves as the heading and as the name of the group, which a screen reader says when the focus
  // arrives there.
  const name = t('titleWorkflow.contentOf', { name: video.fileName })

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would be a form's
    <div
      ref={place}
      role="group" // a screen reader says its name when a key has led to another video
      aria-label={name}
      className="flex min-w-0 grow overflow-x-auto [container-type:size]"
    >
      <div className="flex h-full shrink-0 flex-col gap-3 overflow-hidden p-4">
        <div className="min-h-0 grow" style={{ width: 'calc((100cqh - 5rem) * 9 / 16)' }}>
          <TitleStage
            player={player}
            design={own}
            title={title}
            withSamples={captionsOf(video).length === 0} // they would lie on each other
            selected={selected}
            onSelect={(ids) => (ids.length > 0 ? onPick(ids) : onSelect(ids))}
            onChange={(layers) => change(() => ({ layers }))}
            onWrite={write}
          />
        </div>
        <div className="flex items-center gap-2">
          <PlayerControls
            path={video.path}
            videoRef={player.videoRef}
            duration={duration}
            playing={player.playing}
            disabled={problem !== null}
            onToggle={player.togglePlay}
            canUndo={state.canUndo && !state.rendering}
            canRedo={state.canRedo && !state.rendering}
            onUndo={actions.handleUndo}
            onRedo={actions.handleRedo}
            onOpen={onOpen}
          />
        </div>
      </div>
      <div className="flex min-w-96 grow flex-col gap-3 overflow-y-auto py-4 pe-4">
        <div className="flex min-h-7 items-center justify-between gap-3">
          <h2 title={name} className="truncate font-medium">
            {name}
          </h2>
          <div className="flex shrink-0 items-center gap-2">
            {isWritten && <ApplyToAllControl video={video} />}
            <Button
              variant="outline"
              size="sm"
              className="min-w-38" // so that nothing else comes to lie where it was
              title={`${VIDEO_KEYS.next} (${t('titleEditor.previousVideo')}: ${VIDEO_KEYS.previous})`}
              onClick={goOn}
            >
              {t(isLast ? 'titleEditor.done' : 'titleEditor.nextVideo')}
              {isLast ? <Check /> : <ArrowRight />}
            </Button>
          </div>
        </div>
        {isFree ? (
          <FreeformTextsPanel
            config={own}
            isWriting={props.isWriting}
            onFocus={(id) => onSelect([id])}
            onChange={write}
          />
        ) : (
          <FixedTextsPanel
            templateId={state.templateId}
            config={config}
            isWriting={props.isWriting}
            onChange={actions.handleContentChange}
          />
        )}
        <div className="mt-1 flex flex-wrap items-center gap-2">
          {section === 'texts' || clip ? (
            <ClipToolbar player={player} />
          ) : (
            isFree && <LayerToolbar texts={texts} selected={selected} onPick={onPick} />
          )}
          <div className="ms-auto">
            <ZoomControls zoom={zoom} />
          </div>
        </div>
        {duration > 0 ? (
          <TitleTimeline
            path={video.path}
            player={player}
            zoom={zoom}
            design={own}
            selected={selected}
            disabled={state.rendering}
            onPick={onPick}
            onChange={change}
          />
        ) : (
          problem === null && <Skeleton className="h-52" />
        )}
        {state.startTooLate ? (
          <TimeLimitHint startSec={design.startSec} />
        ) : (
          isFree && <p className="text-muted-foreground text-xs">{t('titleEditor.hint')}</p>
        )}
      </div>
    </div>
  )
}
