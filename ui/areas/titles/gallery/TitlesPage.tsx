/*
 * Draws titles as still pictures over sample films, in rows for designs, fixed templates, effects,
 * looks, timed texts and handles. The designs are built once, while the module loads, and
 * TitlesPage lays them out. Title draws a design layer by layer, whereas TimedText paints on a
 * canvas and SpokenText shows rendered PNG pictures. The slider moves only the designs in TITLES
 * through time; the effects stand at fixed moments, and the looks and handles have no time at all.
 */
import { useQuery } from '@tanstack/react-query'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { DEFAULT_CLIP_TRANSFORM, DESIGN_CANVAS, type TextSpec } from '../../../../common/editor'
import type { TemplateId } from '../../../../common/titles'
import { FREEFORM_EFFECTS } from '../../../../common/titles/effects'
import {
  type FreeformConfig,
  type FreeformLayer,
  mergeFreeformConfig,
} from '../../../../common/titles/freeformConfig'
import { Sample, Samples } from '../../../gallery/Sample'
import { sampleThumbnail } from '../../../gallery/sampleThumbnail'
import { Slider } from '../../../kit/controls/Slider'
import { drawTextSpec } from '../../../timeline/text/drawText'
import {
  loadTextFont,
  renderKaraokeWordPng,
  renderTextFramePng,
} from '../../../timeline/text/textPictures'
import { useFontLoads } from '../../../timeline/text/useFontLoads'
import { TEXT_FONT_STACK } from '../../../timeline/text/videoFont'
import { DEFAULT_CAPTION_LOOK } from '../clips/textLook'
import { arrangeTitle } from '../design/arrangeTitle'
import { LayerEditFrame } from '../design/LayerEditFrame'
import { freeformFrameAt } from '../design/layerMotion'
import { carryTexts, withoutSamples } from '../design/layerTexts'
import { DEFAULT_FREEFORM_CONFIG, TITLE_PRESETS } from '../design/presets'
import { TemplateTile } from '../picker/TemplateTile'
import { TitlePicture } from '../preview/TitlePicture'
import { FreeformLayerView } from '../templates/freeform/FreeformLayerView'
import { OverlayGround } from '../templates/overlayTemplate'
import { mergeDesign } from '../work/titleTemplates'
import dress from './dress.jpg'
import lipsticks from './lipsticks.jpg'
import shelf from './shelf.jpg'

/**
 * The default design comes first, so each row of TITLES begins with it, followed by the presets in
 * their order.
 */
const DESIGNS = [DEFAULT_FREEFORM_CONFIG, ...TITLE_PRESETS.map(({ config }) => config)]

/** All designs as they are in a video that says this. */
const saying = (title: string, sub?: string) =>
  DESIGNS.map((design) => {
    // The words are written for the ids of the default design and carried over to the layers of
    // this one. Without `sub`, JSON.stringify drops the key, so the design is told of no second
    // text at all. The result has to be in the design before withoutSamples is asked what to leave
    // out.
    const texts = carryTexts(JSON.stringify({ title, sub }), DEFAULT_FREEFORM_CONFIG, design)
    return withoutSamples({ ...design, texts })
  })

/**
 * The length of the words is what differs between the rows: the same designs have to cope with one
 * short line as well as with two long ones.
 */
const TITLES = {
  'One line': { film: dress, designs: saying('Váy hoa nhí 199k, mua hai giảm thêm 20%') },
  'Two short lines': { film: lipsticks, designs: saying('Giảm 50%', 'Chỉ hôm nay') },
  'Two long lines': {
    film: shelf,
    designs: saying(
      'Bí quyết giặt áo trắng sạch tinh như mới mà không cần thuốc tẩy, chỉ mất đúng mười phút mỗi tuần',
      'Mẹo thứ ba nhà ai cũng làm được ngay hôm nay',
    ),
  },
  'In English': {
    film: dress,
    designs: saying(
      'How I wash white shirts until they look brand new, with no bleach and in under ten minutes',
      'The third trick works in every home',
    ),
  },
}

/**
 * Only some fields are given for each template; mergeDesign makes a full config of them when the
 * page is drawn.
 */
const FIXED: [TemplateId, object][] = [
  [
    'tiktok-torn',
    {
      title: 'Váy hoa nhí 199k',
      description: 'Mua hai giảm thêm 20%\nChỉ hôm nay',
      bannerLine1: 'Lưu lại xem sau',
      bannerLine2: 'Theo dõi shop nhé',
    },
  ],
  ['tiktok-gradient', { text: 'Váy hoa nhí mặc hè\nChỉ 199k một chiếc' }],
  ['tiktok-intro', { title: 'Đừng mua váy\ntrước khi xem', subtitle: 'Mẹo số 3 ít ai biết' }],
  ['tiktok-news', { headline: 'Cả phố xếp hàng vì mẫu váy mới này' }],
  [
    'tiktok-comment',
    { username: '@lananh', comment: 'Còn size M không shop? 😍', likeCount: '1.2K' },
  ],
  ['custom', { image: sampleThumbnail(7) }],
]

/** Seconds since a layer has begun to appear. */
const MOMENTS = [0.05, 0.1, 0.2, 0.35]

const picture = sampleThumbnail(7)
/**
 * A design with a single layer, at half the height unless the layer says otherwise.
 * mergeFreeformConfig fills in all that is left out, so the helpers below name only what matters
 * to a sample.
 */
const one = (layer: Partial<FreeformLayer>) =>
  mergeFreeformConfig({ layers: [{ y: 0.5, ...layer }] })
/**
 * In this and the next two, the changes are spread last and so win over the usual values: `image({
 * width: 1 })` would be of full width rather than half.
 */
const image = (changes: Partial<FreeformLayer> = {}) =>
  one({ kind: 'image', image: picture, width: 0.5, ...changes })
const box = (changes: Partial<FreeformLayer> = {}) =>
  one({ kind: 'box', width: 0.7, height: 0.25, background: '#7c3aed', ...changes })
/**
 * Two lines, capitals with accents stacked above and below, and an emoji: these need more room and
 * other glyphs than plain letters, so a line that is cut off shows here first.
 */
const text = (changes: Partial<FreeformLayer> = {}) =>
  one({ text: 'Đặc sản ỆẪỘ\nngon khó cưỡng 😋', width: 0.75, ...changes })

/**
 * No two may be equal, as the JSON of a design is its key in the list.
 */
const LOOKS = [
  text({ strokeWidth: 12, strokeColor: '#e11d48' }),
  text({ background: '#e11d48', shadow: true, rotation: -8 }),
  text({ align: 'right', fontWeight: 500, letterSpacing: 0.1, lineHeight: 1.6, opacity: 0.6 }),
  image({ radius: 40, shadow: true }),
  image({ round: true, rotation: 20, shadow: true }),
  image({ cropTop: 0.3, cropLeft: 0.2, cropBottom: 0.2 }),
  box({ radius: 60, shadow: true, rotation: 12 }),
  box({ fill2: '#db2777' }),
  box({ fill2: '#db2777', fadeTop: true }),
]

/**
 * The flag goes on to LayerEditFrame. It is part of the key too, so one design may be listed with
 * both values.
 */
const EDITED: [design: FreeformConfig, isOnly: boolean][] = [
  [text({ rotation: -8 }), true],
  [box(), true],
  [image({ rotation: 20 }), true],
  [image({ round: true }), true],
  [text(), false],
]

/** Titles as they are on a video. */
export function TitlesPage() {
  // Starts at 1 rather than 0, where layers may still be on their way in.
  const [sec, setSec] = useState(1)
  useFontLoads()
  return (
    <Samples title="Titles">
      <Slider
        aria-label="Second of the video"
        max={10}
        step={0.05}
        value={sec}
        onValueChange={(value) => setSec(Number(value))}
      />
      {Object.entries(TITLES).map(([name, { film, designs }]) => (
        <Sample key={name} title={name}>
          {designs.map((design) => (
            <Title
              key={design.layers[0]?.id}
              design={arrangeTitle(design)}
              film={film}
              width={171}
              sec={sec}
            />
          ))}
        </Sample>
      ))}
      <Sample title="Fixed templates">
        {FIXED.map(([templateId, config]) => (
          <div
            key={templateId}
            aria-hidden // as below
            data-slot="title-video"
            className="bg-cover"
            style={{ backgroundImage: `url(${dress})` }}
          >
            <TitlePicture
              templateId={templateId}
              config={mergeDesign(templateId, config)}
              width={171}
              height={304}
            />
          </div>
        ))}
      </Sample>
      <Sample title="To choose from">
        {TITLE_PRESETS.map(({ id, config }, index) => (
          <TemplateTile
            key={id}
            name={id}
            config={config}
            active={index === 1}
            disabled={index === 2}
            onSelect={() => {}}
          />
        ))}
      </Sample>
      {MOMENTS.map((moment) => (
        <Sample key={moment} title={`Effects after ${moment} s`}>
          {FREEFORM_EFFECTS.map((effectIn) => (
            <Title key={effectIn} design={text({ effectIn })} sec={moment} />
          ))}
        </Sample>
      ))}
      <Sample title="Looks">
        {LOOKS.map((design) => (
          <Title key={JSON.stringify(design)} design={design} />
        ))}
      </Sample>
      <Sample title="Texts in time">
        {TIMED.map(([spec, opacity]) => (
          <TimedText key={JSON.stringify(spec)} spec={spec} opacity={opacity} />
        ))}
        <SpokenText spec={timed()} index={2} />
      </Sample>
      <Sample title="Handles">
        {EDITED.map(([design, isOnly]) => (
          <Title key={JSON.stringify([design, isOnly])} design={design} width={171}>
            {(layer) => <LayerEditFrame layer={layer} width={171} isOnly={isOnly} />}
          </Title>
        ))}
      </Sample>
    </Samples>
  )
}

/**
 * The look is spread last, so it can replace even the content, as the sample with the empty line
 * does. Each call makes a new object, which matters to effects that depend on it.
 */
const timed = (look: Partial<TextSpec> = {}): TextSpec => ({
  ...DEFAULT_CAPTION_LOOK,
  fontFamily: TEXT_FONT_STACK,
  content: 'Đặc sản ỆẪỘ ngon khó cưỡng 😋',
  ...look,
})

/**
 * TitlesPage stands above this but reads it only while rendering, when the module has loaded. It
 * must stay below `timed`, which is called right here.
 */
const TIMED: [spec: TextSpec, opacity?: number][] = [
  [timed()],
  [timed({ fontSize: 120, fontWeight: 900, align: 'right', stroke: null })],
  [timed({ background: '#ff5470', stroke: null, align: 'left', content: 'Váy hoa\n\nvề rồi nè' })],
  [timed({ background: '#000000' }), 0.5],
]

/**
 * With Tailwind's usual scale, 76 is 304 pixels: as high as the titles of width 171 in the other
 * rows, since 171 × 16 / 9 = 304.
 */
const FRAME = 'relative h-76 bg-cover'
const ground = { backgroundImage: `url(${sampleThumbnail(3)})` }

/** As the screen draws it. */
function TimedText({ spec, opacity }: { spec: TextSpec; opacity?: number }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  // A canvas does not repaint when a font arrives, so the text is drawn only after its font has
  // loaded. By then the canvas may be gone, hence the check for a context. The specs in TIMED are
  // made once, so the effect does not run again with each move of the slider.
  useEffect(() => {
    loadTextFont(spec).then(() => {
      const context = canvas.current?.getContext('2d')
      if (context) drawTextSpec(context, spec, DEFAULT_CLIP_TRANSFORM, opacity)
    })
  }, [spec, opacity])
  // The canvas has the full size of the design in its width and height attributes, and the class
  // only shrinks how it is shown. The drawing can thus use the coordinates of the design.
  return <canvas ref={canvas} aria-hidden {...DESIGN_CANVAS} className={FRAME} style={ground} />
}

/** The pictures for a video: the text, and over it the word that is being spoken. */
function SpokenText({ spec, index }: { spec: TextSpec; index: number }) {
  // The page makes a new but equal spec each time it renders. Query keys are compared by content,
  // so the pictures are still found in the cache while the slider moves.
  const { data } = useQuery({
    queryKey: ['spoken', spec, index],
    // Both are awaited together, so the word never appears without the text beneath it.
    queryFn: () =>
      Promise.all([
        renderTextFramePng(spec, DEFAULT_CLIP_TRANSFORM),
        renderKaraokeWordPng(spec, index, '#ffe14d'),
      ]),
  })
  // Until the pictures are there, both are undefined and only the ground is shown.
  const [frame, word] = data ?? []
  const address = (png?: string) => `data:image/png;base64,${png}`
  // The centre of the word is measured from the middle of the canvas, in its units. As percentages
  // it fits any size: a centerX of 0 gives 50%, one of a quarter of the width gives 75%. The class
  // then shifts the picture back by half of itself, so that its centre and not its corner lies
  // there.
  const { width, height } = DESIGN_CANVAS
  return (
    <div className={FRAME} style={{ ...ground, aspectRatio: width / height }}>
      {frame && <img alt="" src={address(frame)} />}
      {word && (
        <img
          alt=""
          src={address(word.png)}
          className="absolute -translate-1/2"
          style={{
            left: `${50 + (word.centerX / width) * 100}%`,
            top: `${50 + (word.centerY / height) * 100}%`,
            width: `${(word.width / width) * 100}%`,
          }}
        />
      )}
    </div>
  )
}

interface TitleProps {
  design: FreeformConfig
  /** The address of a picture of the video. */
  film?: string
  /**
   * In pixels; the height follows from it.
   */
  width?: number
  /**
   * Left out, the layers get no frame of their motion. Zero is a moment like others, so the check
   * below is for undefined and not for a falsy value.
   */
  sec?: number
  /** What lies over each layer. */
  children?(layer: FreeformLayer): ReactNode
}

/**
 * `children` is called once for each layer, so that every layer gets its own frame with handles
 * inside its view.
 */
function Title({ design, film, width = 108, sec, children }: TitleProps) {
  // Upright, as 9 to 16: a width of 108 gives a height of 192. The ground and the layers get the
  // same size, else the layers would be scaled for another picture than the one they lie on.
  const size = { width, height: (width * 16) / 9 }
  return (
    <div
      aria-hidden // pictures of videos, whose colours are the user's own
      data-slot="title-video"
      className="bg-cover"
      style={{ backgroundImage: `url(${film ?? sampleThumbnail(3)})` }}
    >
      <OverlayGround {...size}>
        {design.layers.map((layer) => (
          <FreeformLayerView
            key={layer.id}
            layer={layer}
            config={design}
            frame={sec === undefined ? undefined : freeformFrameAt(design, layer, sec)}
            {...size}
          >
            {children?.(layer)}
          </FreeformLayerView>
        ))}
      </OverlayGround>
    </div>
  )
}
