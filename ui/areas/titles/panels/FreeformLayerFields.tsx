/*
 * Shows the settings of one freeform layer, chosen by its kind and by how it is tied to other
 * layers. The main component puts the parts for text, box fill and look above the fields for size,
 * rotation, opacity, motion and name. Each control reads its value from the layer and hands up a
 * partial change, so no state is kept here and the parent must merge the change and render again.
 * An empty colour string stands for a part that is turned off, which is why checkboxes write
 * colours.
 */
import { Crop } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { FREEFORM_EFFECTS, type FreeformEffect } from '../../../../common/titles/effects'
import { FREEFORM_FONT_WEIGHTS, type FreeformLayer } from '../../../../common/titles/freeformConfig'
import { Button } from '../../../kit/controls/Button'
import { ColorField } from '../../../kit/controls/ColorField'
import { Input } from '../../../kit/controls/Input'
import { PresetToggleGroup } from '../../../kit/controls/PresetToggleGroup'
import { SliderField } from '../../../kit/controls/SliderField'
import { isLayerCropped } from '../design/layerShape'
import { useLayerName } from '../design/useLayerName'
import { CheckboxField, FieldRow, SecondsField, SelectField } from './fields'

interface LayerFieldsProps {
  layer: FreeformLayer
  /**
   * Gets only the keys that have changed, such as { opacity: 0.5 }. Whoever receives it has to lay
   * them over the rest of the layer.
   */
  onChange(changes: Partial<FreeformLayer>): void
}

/**
 * Intl multiplies by 100 in this style, so a stored width of 0.05 reads as 5% while the layer
 * keeps the fraction.
 */
const PERCENT = { style: 'percent' } as const
const DEGREES = { style: 'unit', unit: 'degree', unitDisplay: 'narrow' } as const
/**
 * What a text background or the second colour of a box starts with when its checkbox is ticked. It
 * must not be empty, since an empty string means off and the checkbox would stay unticked.
 */
const ACCENT = '#E11D48'

/** All that can be changed of a layer, but for its text and its place. */
export function FreeformLayerFields({ layer, onChange }: LayerFieldsProps) {
  const { t } = useTranslation()
  const layerName = useLayerName()
  // Passed on unchanged to the parts for text, box and look, so that their changes reach the same
  // handler as those made here.
  const fields = { layer, onChange }
  // Two groups depend on ties to other layers. The width is left out where around.beside is a
  // number, and start and duration are left out as soon as goesWith has an entry. The effects and
  // the name can be changed in either case.
  return (
    <>
      {layer.kind === 'text' && <TextLayerFields {...fields} />}
      {layer.kind === 'box' && <BoxFillFields {...fields} />}
      <LayerLookFields {...fields} />
      {typeof layer.around?.beside !== 'number' && (
        <SliderField
          isRow
          label={t('autoThumbnail.freeform.width')}
          min={0.05}
          max={1}
          step={0.01}
          format={PERCENT}
          value={layer.width}
          onChange={(width) => onChange({ width })}
        />
      )}
      <SliderField
        isRow
        label={t('autoThumbnail.freeform.rotation')}
        min={-180}
        max={180}
        step={1}
        format={DEGREES}
        value={layer.rotation}
        onChange={(rotation) => onChange({ rotation })}
      />
      <SliderField
        isRow
        label={t('autoThumbnail.freeform.opacity')}
        min={0.1}
        max={1}
        step={0.05}
        format={PERCENT}
        value={layer.opacity}
        onChange={(opacity) => onChange({ opacity })}
      />
      <h3 className="mt-2 border-t pt-3 font-medium text-sm">
        {t('autoThumbnail.freeform.motion')}
      </h3>
      {layer.goesWith.length === 0 && (
        <>
          <SecondsField
            label={t('autoThumbnail.freeform.layerStart')}
            max={60}
            value={layer.start}
            onChange={(start) => onChange({ start })}
          />
          <SecondsField
            label={t('autoThumbnail.freeform.layerDuration')}
            min={0.3}
            max={60}
            value={layer.duration}
            onChange={(duration) => onChange({ duration })}
          />
        </>
      )}
      <EffectSelect
        label={t('autoThumbnail.freeform.effectIn')}
        value={layer.effectIn}
        onChange={(effectIn) => onChange({ effectIn })}
      />
      <EffectSelect
        label={t('autoThumbnail.freeform.effectOut')}
        value={layer.effectOut}
        onChange={(effectOut) => onChange({ effectOut })}
      />
      <FieldRow label={t('autoThumbnail.freeform.layerName')}>
        <Input
          size="sm"
          className="w-40 shrink-0"
          aria-label={t('autoThumbnail.freeform.layerName')}
          value={layerName(layer)}
          onChange={({ currentTarget }) => onChange({ name: currentTarget.value })}
        />
      </FieldRow>
    </>
  )
}

/**
 * The background checkbox has no flag of its own: ticking it writes ACCENT and unticking it writes
 * an empty string. A colour picked before is therefore lost, and ticking again begins with ACCENT.
 * The stroke works otherwise: at width 0 its colour field is merely hidden, and strokeColor stays
 * in the layer for when the width grows again.
 */
function TextLayerFields({ layer, onChange }: LayerFieldsProps) {
  const { t } = useTranslation()
  return (
    <>
      <SliderField
        isRow
        label={t('autoThumbnail.freeform.fontSize')}
        min={24}
        max={200}
        step={2}
        value={layer.fontSize}
        onChange={(fontSize) => onChange({ fontSize })}
      />
      <SelectField
        label={t('autoThumbnail.freeform.fontWeight')}
        value={layer.fontWeight}
        options={FREEFORM_FONT_WEIGHTS.map((value) => ({
          value,
          label: t(`autoThumbnail.freeform.${WEIGHT_NAMES[value]}`),
        }))}
        onChange={(fontWeight) => onChange({ fontWeight })}
      />
      <FieldRow label={t('autoThumbnail.freeform.alignLabel')}>
        <PresetToggleGroup
          aria-label={t('autoThumbnail.freeform.alignLabel')}
          value={layer.align}
          presets={(['left', 'center', 'right'] as const).map((value) => ({
            value,
            label: t(`autoThumbnail.freeform.align.${value}`),
          }))}
          onSelect={(align) => onChange({ align })}
        />
      </FieldRow>
      <ColorField
        label={t('autoThumbnail.freeform.color')}
        value={layer.color}
        onChange={(color) => onChange({ color })}
      />
      <SliderField
        isRow
        label={t('autoThumbnail.freeform.strokeWidth')}
        min={0}
        max={20}
        step={1}
        value={layer.strokeWidth}
        onChange={(strokeWidth) => onChange({ strokeWidth })}
      />
      {layer.strokeWidth > 0 && (
        <ColorField
          label={t('autoThumbnail.freeform.strokeColor')}
          value={layer.strokeColor}
          onChange={(strokeColor) => onChange({ strokeColor })}
        />
      )}
      <CheckboxField
        label={t('autoThumbnail.freeform.background')}
        value={layer.background !== ''}
        onChange={(isOn) => onChange({ background: isOn ? ACCENT : '' })}
      />
      {layer.background && (
        <ColorField
          label={t('autoThumbnail.freeform.backgroundColor')}
          value={layer.background}
          onChange={(background) => onChange({ background })}
        />
      )}
    </>
  )
}

/**
 * Needs an entry for each of FREEFORM_FONT_WEIGHTS, because the value is looked up here to build
 * the translation key: 700 gives autoThumbnail.freeform.weightBold. It may stand below
 * TextLayerFields since it is read only on rendering, after the module has been evaluated.
 */
const WEIGHT_NAMES = {
  500: 'weightMedium',
  600: 'weightSemibold',
  700: 'weightBold',
  800: 'weightExtrabold',
  900: 'weightBlack',
} as const

/**
 * The first colour is kept in background and the second in fill2. With a gradient the first field
 * is labelled as the top and the second as the bottom, and fadeTop can be set as well. Height is
 * offered only to a box without around, whatever its fill.
 */
function BoxFillFields({ layer, onChange }: LayerFieldsProps) {
  const { t } = useTranslation()
  // A second colour is what makes a gradient. Turning it off empties fill2 but leaves background
  // and fadeTop as they are, so the box goes on with its first colour.
  const isGradient = layer.fill2 !== ''
  return (
    <>
      <ColorField
        label={t(`autoThumbnail.freeform.${isGradient ? 'boxTop' : 'boxColor'}`)}
        value={layer.background}
        onChange={(background) => onChange({ background })}
      />
      <CheckboxField
        label={t('autoThumbnail.freeform.gradient')}
        value={isGradient}
        onChange={(isOn) => onChange({ fill2: isOn ? ACCENT : '' })}
      />
      {isGradient && (
        <>
          <ColorField
            label={t('autoThumbnail.freeform.boxBottom')}
            value={layer.fill2}
            onChange={(fill2) => onChange({ fill2 })}
          />
          <CheckboxField
            label={t('autoThumbnail.freeform.fadeTop')}
            value={layer.fadeTop}
            onChange={(fadeTop) => onChange({ fadeTop })}
          />
        </>
      )}
      {!layer.around && (
        <SliderField
          isRow
          label={t('autoThumbnail.freeform.height')}
          min={0.01}
          max={1}
          step={0.01}
          format={PERCENT}
          value={layer.height}
          onChange={(height) => onChange({ height })}
        />
      )}
    </>
  )
}

/** A text has these only with a background, and a picture of paper is as it is. */
function LayerLookFields({ layer, onChange }: LayerFieldsProps) {
  const { t } = useTranslation()
  const isImage = layer.kind === 'image'
  // An image is left out when it has around, and a text when its background is empty; a box passes
  // both tests and gets these fields in any case. An image without around goes on even if its
  // background is empty, as that is asked of texts only.
  if (isImage ? layer.around : layer.kind === 'text' && !layer.background) return null
  // Undoing a crop divides the width by the share still visible, so the picture keeps its scale: a
  // width of 0.4 with 0.25 cut off on the left and on the right becomes 0.4 / 0.5 = 0.8. From 0.6
  // it would be 1.2 and is held at 1. The left and right crops must add up to less than 1 for
  // this. The radius is not offered for a round image.
  return (
    <>
      {isImage && (
        <CheckboxField
          label={t('autoThumbnail.freeform.round')}
          value={layer.round}
          onChange={(round) => onChange({ round })}
        />
      )}
      {isImage && isLayerCropped(layer) && (
        <Button
          variant="outline"
          size="sm"
          onClick={() =>
            onChange({
              width: Math.min(1, layer.width / (1 - layer.cropLeft - layer.cropRight)),
              cropLeft: 0,
              cropTop: 0,
              cropRight: 0,
              cropBottom: 0,
            })
          }
        >
          <Crop />
          {t('autoThumbnail.freeform.uncrop')}
        </Button>
      )}
      {!(isImage && layer.round) && (
        <SliderField
          isRow
          label={t('autoThumbnail.freeform.radius')}
          min={0}
          max={120}
          step={2}
          value={layer.radius}
          onChange={(radius) => onChange({ radius })}
        />
      )}
      <CheckboxField
        label={t('autoThumbnail.freeform.shadow')}
        value={layer.shadow}
        onChange={(shadow) => onChange({ shadow })}
      />
    </>
  )
}

interface EffectSelectProps {
  label: string
  value: FreeformEffect
  onChange(effect: FreeformEffect): void
}

/**
 * Adds the translated list of effects to a SelectField, for both the effect in and the effect out.
 * Label, value and handler go through as given.
 */
const EffectSelect = (props: EffectSelectProps) => {
  const { t } = useTranslation()
  const options = FREEFORM_EFFECTS.map((value) => ({
    value,
    label: t(`autoThumbnail.freeform.effect.${value}`),
  }))
  return <SelectField options={options} {...props} />
}
