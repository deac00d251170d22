/*
 * Lets the user change the colours, stroke and size of a shape clip, followed by its animation
 * section. Colours are written as single edits through `apply`, while sliders hand a `change`
 * function to `ClipSlider`; both ways end in `withShape`. Which fields appear, and their limits,
 * hang on the kind of shape.
 */
import { useTranslation } from 'react-i18next'
import { DESIGN_CANVAS, type EditorClip, type ShapeSpec } from '../../../../common/editor'
import { useWork } from '../../../project/work'
import { ColorSwatchRow } from '../../../timeline/text/TextStyleFields'
import { changeClip } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'
import { ClipSlider } from './ClipSlider'
import { InspectorSection } from './InspectorSection'
import { OverlayAnimationSection } from './OverlayAnimationSection'

const WHOLE = { maximumFractionDigits: 0 }
/**
 * Lower bound of the width and height sliders, through `size`; the stroke and the corners have
 * their own.
 */
const SMALLEST_PX = 40
const THICKEST_PX = 80

/** How a shape looks. */
export function ShapeSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const { id, shape } = clip
  // Stands below the hooks, which React needs to run in the same order on each render.
  if (!shape) return null

  // The other kinds are measured by length alone and get no fill, so their stroke can't be cleared
  // and the slider keeps it at 2 or more.
  const isArea = shape.kind === 'rectangle' || shape.kind === 'ellipse'
  // A corner reaches at most half of the shorter side: 300 by 120 gives 60. A stored radius of 90
  // is then shown as 60, but stays stored until the slider is moved. The slider's own `max` is at
  // least 1, so its range is never empty.
  const roundest = Math.round(Math.min(shape.widthPx, shape.heightPx) / 2)
  // Builds on `own`, the clip that is handed in at the time of the edit, so other fields changed
  // since the last render aren't overwritten. The rendered shape steps in only where `own` has
  // none.
  const withShape = (own: EditorClip, change: Partial<ShapeSpec>) => ({
    ...own,
    shape: { ...(own.shape ?? shape), ...change },
  })
  const apply = (change: Partial<ShapeSpec>) =>
    actions.edit(changeClip, id, (own) => withShape(own, change))
  const size = { clip, min: SMALLEST_PX, step: 4, format: WHOLE }
  return (
    <>
      <InspectorSection title={t('videoEditor.graphicsPanel.badge')} isTitleHidden>
        {isArea && (
          <ColorSwatchRow
            label={t('videoEditor.graphicsPanel.fill')}
            value={shape.fill}
            onSelect={(fill) => apply({ fill })}
            onClear={() => apply({ fill: null })}
          />
        )}
        <ColorSwatchRow
          label={t('videoEditor.graphicsPanel.stroke')}
          value={shape.stroke}
          onSelect={(stroke) => apply({ stroke })}
          onClear={isArea ? () => apply({ stroke: null }) : undefined}
        />
        <ClipSlider
          clip={clip}
          label={t('videoEditor.graphicsPanel.strokeWidth')}
          min={isArea ? 0 : 2}
          max={THICKEST_PX}
          step={1}
          format={WHOLE}
          value={shape.strokeWidth}
          change={(own, strokeWidth) => withShape(own, { strokeWidth })}
        />
        {shape.kind === 'rectangle' && (
          <ClipSlider
            clip={clip}
            label={t('videoEditor.graphicsPanel.cornerRadius')}
            min={0}
            max={Math.max(1, roundest)}
            step={1}
            format={WHOLE}
            value={Math.min(shape.cornerRadius, roundest)}
            change={(own, cornerRadius) => withShape(own, { cornerRadius })}
          />
        )}
        <ClipSlider
          {...size}
          label={t(`videoEditor.graphicsPanel.${isArea ? 'width' : 'length'}`)}
          max={DESIGN_CANVAS.width}
          value={shape.widthPx}
          change={(own, widthPx) => withShape(own, { widthPx })}
        />
        {isArea && (
          <ClipSlider
            {...size}
            label={t('videoEditor.graphicsPanel.height')}
            max={DESIGN_CANVAS.height}
            value={shape.heightPx}
            change={(own, heightPx) => withShape(own, { heightPx })}
          />
        )}
      </InspectorSection>
      <OverlayAnimationSection clip={clip} texts="shapeAnim" />
    </>
  )
}
