/*
 * Draws the video with the title over it and lets the user drag, select and write layers while it
 * is paused. The layers go from the design through `useStageDrag`, which supplies them as they are
 * during a drag, then through `arrange`, and `seenAt` picks those of the present second. They are
 * drawn twice: once inside the clipped picture, and once more as transparent frames above it for
 * the selected ones. A template without layers is shown by `TitlePreview` instead. Changes leave
 * through the callbacks; only the size and the layer being written are kept here.
 */
import { useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import {
  type FreeformConfig,
  type FreeformLayer,
  isLayerDrawable,
  layerTiming,
} from '../../../../common/titles/freeformConfig'
import { VideoProblemNotice } from '../../../media/VideoProblemNotice'
import { useFontLoads } from '../../../timeline/text/useFontLoads'
import { usePlayerTime } from '../../../timeline/usePlayerTime'
import { arrangeTitle } from '../design/arrangeTitle'
import { LayerBody, LayerEditFrame } from '../design/LayerEditFrame'
import { freeformFrameAt } from '../design/layerMotion'
import { isBackdrop } from '../design/layerShape'
import { editedTextOf, hasCustomText, withFaintSamples } from '../design/layerTexts'
import { useSampleText } from '../design/useSampleText'
import { TitlePreview } from '../preview/TitlePreview'
import { FreeformLayerView } from '../templates/freeform/FreeformLayerView'
import { OverlayGround } from '../templates/overlayTemplate'
import { isFreeform, type Title } from '../work/titleTemplates'
import { TextClipOverlay } from './clips/TextClipOverlay'
import { LayerTextInput } from './LayerTextInput'
import { useStageDrag } from './useStageDrag'
import type { TitlePlayer } from './useTitlePlayer'

interface TitleStageProps {
  player: TitlePlayer
  /** With what the video says. */
  design: FreeformConfig
  /** The same of any template; those that place their texts themselves have no layers. */
  title: Title
  /** Shows faintly where texts can be written. */
  withSamples: boolean
  /**
   * Ids of layers. Frames are drawn for those that are also seen at the present second.
   */
  selected: string[]
  onSelect(ids: string[]): void
  onChange(layers: FreeformLayer[]): void
  onWrite(id: string, text: string): void
}

/** The video with its title, as it will be; there the user places, changes and writes its layers. */
export function TitleStage(props: TitleStageProps) {
  const { player, design, title, selected, withSamples, ...events } = props
  const { t } = useTranslation()
  const { playing, problem } = player
  const now = usePlayerTime(player.videoRef, (sec) => sec)
  const [box, size] = useSize()
  // The id of the text being written. Its input appears only while that layer is selected and seen
  // and the video is paused.
  const [writing, setWriting] = useState<string | null>(null)
  useFontLoads()
  const sampleText = useSampleText()
  // An empty list means no samples. Once the video has a text of its own, samples are limited to
  // the selected layers; before that, `undefined` sets no such limit.
  const samples = withSamples ? (hasCustomText(design) ? selected : undefined) : []
  /** While the video plays, all is as it will be. */
  const arrange = (layers: FreeformLayer[]) =>
    arrangeTitle(withFaintSamples({ ...design, layers }, playing ? [] : samples, sampleText))
  // The drag works on the plain layers of the design, but what can be reached comes from the
  // arranged ones, as they appear on screen. Backdrops are left out, so that they don't catch the
  // pointer meant for what lies on them.
  const drag = useStageDrag({
    layers: design.layers,
    reachable: seenAt(now, arrange(design.layers))
      .map(({ layer }) => layer)
      .filter((layer) => !isBackdrop(layer)),
    size,
    selected,
    onSelect: events.onSelect,
    onChange: events.onChange,
    onClick(id) {
      // A click on a shape or on another layer without text opens no input.
      if (design.layers.some((layer) => layer.id === id && layer.kind === 'text')) setWriting(id)
    },
  })

  function endWriting() {
    const stage = box.current
    // This has to come before the input is removed, or the focus would fall back to the page. If
    // the user has already gone to a field outside the stage, the focus is left there.
    if (stage?.contains(document.activeElement)) stage.focus() // the keyboard goes on from here
    setWriting(null)
  }

  // Arranged from the layers of the drag, not of the design, so that the picture follows the
  // pointer before the change is reported.
  const shown = arrange(drag.layers)
  // Nothing is drawn until the stage has been measured, as a width of 0 gives the layers no scale.
  // `index` is the place in the full list; it serves as key and finds the matching layer in
  // `drag.layers`, so arranging must keep the order.
  const views = (size.width > 0 ? seenAt(now, shown) : []).map(({ layer, index }) => ({
    index,
    view: { layer, config: shown, ...size },
  }))
  const isOnly = selected.length === 1
  const { startSec, holdSec } = title.config
  // The end is excluded: a title with a start of 2 and a hold of 3 is seen at 2 and at 4.9, but no
  // longer at 5.
  const isFixedSeen = !isFreeform(title.config) && startSec <= now && now < startSec + holdSec

  return (
    <div
      ref={box}
      data-slot="title-stage"
      tabIndex={-1}
      className="relative h-full touch-none select-none outline-none"
      style={{ aspectRatio: 9 / 16 }}
      {...(playing ? { onPointerDown: player.togglePlay } : drag.handlers)}
    >
      <video
        {...player.media}
        className="pointer-events-none absolute inset-0 size-full rounded-lg bg-black object-cover"
      >
        <track kind="captions" />
      </video>
      <div className="absolute inset-0 overflow-hidden rounded-lg">
        {isFixedSeen && (
          <div className="pointer-events-none absolute inset-0">
            <TitlePreview title={title} withSamples={withSamples && !playing} sec={now} {...size} />
          </div>
        )}
        <OverlayGround {...size}>
          {views.map(({ index, view }) => (
            <FreeformLayerView
              key={index}
              {...view}
              frame={playing ? freeformFrameAt(shown, view.layer, now) : undefined}
            >
              {!playing && !isBackdrop(view.layer) && (
                <LayerBody layer={view.layer} width={size.width} />
              )}
            </FreeformLayerView>
          ))}
        </OverlayGround>
        <TextClipOverlay
          videoRef={player.videoRef}
          playing={playing}
          width={size.width}
          title={title}
        />
      </div>
      {problem && (
        <VideoProblemNotice
          problem={problem}
          className="pointer-events-none absolute inset-x-0 top-0 rounded-lg bg-black px-4 text-white"
        />
      )}
      {!playing && (
        // Above all layers and beyond the edges of the video, where grips would else be cut off.
        <div className="pointer-events-none absolute inset-0 *:overflow-visible!">
          <OverlayGround {...size}>
            {views
              .filter(({ view }) => selected.includes(view.layer.id))
              .map(({ index, view }) => (
                <div key={index} data-slot="stage-layer" className="contents">
                  <FreeformLayerView {...view} layer={frameOf(view.layer, drag.layers[index])}>
                    <LayerEditFrame layer={view.layer} width={size.width} isOnly={isOnly} />
                    {writing === view.layer.id && (
                      <LayerTextInput
                        layer={view.layer}
                        width={size.width}
                        label={t('autoThumbnail.freeform.videoText')}
                        text={editedTextOf(design, view.layer)}
                        onChange={(text) => events.onWrite(view.layer.id, text)}
                        onEnd={endWriting}
                      />
                    )}
                  </FreeformLayerView>
                </div>
              ))}
          </OverlayGround>
        </div>
      )}
      {drag.frame && (
        <div
          className="pointer-events-none absolute border border-amber-500 border-dashed bg-amber-500/10"
          style={drag.frame}
        />
      )}
    </div>
  )
}

/** The layers that show something at this second, and which ones they are. */
const seenAt = (now: number, title: FreeformConfig) =>
  title.layers.flatMap((layer, index) => {
    // The index is taken before anything is dropped: if the first and third of three layers are
    // seen, they keep 0 and 2. An empty list makes `flatMap` leave a layer out. As `to` is
    // excluded, a layer that ends at 4 and one that begins at 4 don't show together.
    const { from, to } = layerTiming(title, layer)
    return from <= now && now < to && isLayerDrawable(title, layer) ? { layer, index } : []
  })

/** Carries the frame of a layer: a text has the width in which it breaks its lines, however short it is. */
const frameOf = (seen: FreeformLayer, { x, width }: FreeformLayer = seen): FreeformLayer => ({
  ...seen,
  ...(seen.kind === 'text' && { x, width }),
  opacity: 0,
})

/** In pixels; 0 until it is known. */
function useSize() {
  const box = useRef<HTMLDivElement>(null)
  const [size, setSize] = useState({ width: 0, height: 0 })
  // Runs before the first paint. The observer also reports once when it begins to observe, which
  // gives the first size without a separate measurement.
  useLayoutEffect(() => {
    if (!box.current) return
    const observer = new ResizeObserver(([entry]) => {
      if (entry) setSize({ width: entry.contentRect.width, height: entry.contentRect.height })
    })
    observer.observe(box.current)
    return () => observer.disconnect()
  }, [])
  // `as const` keeps this a pair with two types; otherwise each part would have the type of
  // either.
  return [box, size] as const
}
