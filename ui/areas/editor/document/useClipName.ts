/*
 * Names a clip by its shape's translated kind, else by the first line of its text that isn't
 * blank, else by its asset, with an empty name when that is missing.
 */
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import type { EditorAsset } from './editorDocument'

export const SHAPE_KEYS = {
  rectangle: 'videoEditor.graphicsPanel.shapeRectangle',
  ellipse: 'videoEditor.graphicsPanel.shapeEllipse',
  line: 'videoEditor.graphicsPanel.shapeLine',
  arrow: 'videoEditor.graphicsPanel.shapeArrow',
} as const

/** What the user knows a clip by. */
export function useClipName({ text, shape }: EditorClip, asset: EditorAsset | undefined): string {
  const { t } = useTranslation()
  if (shape) return t(SHAPE_KEYS[shape.kind])
  if (!text) return asset?.name ?? ''
  // The line keeps its outer spaces; text with only blank lines gets the badge.
  return text.content.split('\n').find((line) => line.trim()) ?? t('videoEditor.textPanel.badge')
}
