/*
 * Offers shapes and emojis as buttons that each add one overlay to the video. Both kinds go
 * through actions.edit with the clock's current time; a shape is passed on as its preset, while an
 * emoji is turned into a text by emojiText and added with addText.
 */
import { Circle, type LucideIcon, Minus, MoveRight, RectangleHorizontal } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { ShapeSpec } from '../../../../common/editor'
import { Button } from '../../../kit/controls/Button'
import { useWork } from '../../../project/work'
import { addShape, addText } from '../document/overlays'
import { SHAPE_KEYS } from '../document/useClipName'
import { SHAPE_PRESETS } from '../presets/shapes'
import { EMOJI_PRESETS, emojiText } from '../presets/texts'
import { editorWork } from '../work/editorWork'
import { EditorPanel, PresetGroup } from './EditorPanel'

/**
 * The Record type asks for an icon for each kind, so a new shape kind doesn't compile until it has
 * one here.
 */
const ICONS: Record<ShapeSpec['kind'], LucideIcon> = {
  rectangle: RectangleHorizontal,
  ellipse: Circle,
  line: Minus,
  arrow: MoveRight,
}

/** Adds shapes and stickers to the video. */
export function GraphicsPanel() {
  const { t } = useTranslation()
  // The clock is read inside the click handlers, so an overlay gets the time of the press and not
  // that of the last render.
  const { actions, clock } = useWork(editorWork)
  return (
    <EditorPanel title={t('videoEditor.graphicsPanel.title')}>
      <PresetGroup label={t('videoEditor.graphicsPanel.shapesLabel')} columnRem={7.5}>
        {SHAPE_PRESETS.map((shape) => {
          // The kind also serves as the React key, so no two presets may share one.
          const Icon = ICONS[shape.kind]
          return (
            <Button
              key={shape.kind}
              variant="outline"
              className="h-auto flex-col py-3 sm:h-auto"
              onClick={() => actions.edit(addShape, clock.currentTime, shape)}
            >
              <Icon />
              {t(SHAPE_KEYS[shape.kind])}
            </Button>
          )
        })}
      </PresetGroup>
      <PresetGroup label={t('videoEditor.graphicsPanel.emojiLabel')} columnRem={2.5}>
        {EMOJI_PRESETS.map((emoji) => (
          <Button
            key={emoji}
            variant="ghost"
            className="h-10 w-full p-0 text-2xl sm:h-10 sm:text-2xl"
            onClick={() => actions.edit(addText, clock.currentTime, emojiText(emoji))}
          >
            {emoji}
          </Button>
        ))}
      </PresetGroup>
    </EditorPanel>
  )
}
