/*
 * Offers a blank text, the way to the templates and one button for each text preset. Blank and
 * preset buttons share add(), which edits the document at the clock's current time and then sets
 * toolFocus to 'text'. The template button edits nothing itself: it only sets isChoosingTemplate.
 */
import { LayoutTemplate, Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { TextSpec } from '../../../../common/editor'
import { Button } from '../../../kit/controls/Button'
import { useWork } from '../../../project/work'
import { addSubtitle, addText } from '../document/overlays'
import { TEXT_PRESETS } from '../presets/texts'
import { isChoosingTemplate, toolFocus } from '../work/editorView'
import { editorWork } from '../work/editorWork'
import { EditorPanel, PresetGroup } from './EditorPanel'

/**
 * The names serve three ends: they look up the preset, key its button and complete its text key,
 * so renaming one means renaming its text as well.
 */
const PRESETS = Object.keys(TEXT_PRESETS) as (keyof typeof TEXT_PRESETS)[]

/** Adds texts to the video. */
export function TextPanel() {
  const { t } = useTranslation()
  const { actions, clock } = useWork(editorWork)
  // Without arguments it adds a blank text: addText then gets undefined for text and offsetY. The
  // time is read at the press and not while rendering, so the text starts where the clock stands
  // then. Both operations are called with the same arguments in the same order.
  function add(text?: TextSpec, offsetY?: number, operation = addText) {
    actions.edit(operation, clock.currentTime, text, offsetY)
    toolFocus.set('text')
  }
  return (
    <EditorPanel title={t('videoEditor.textPanel.title')}>
      <div className="flex flex-wrap gap-2 *:min-h-8 *:flex-[1_1_12rem] *:whitespace-normal sm:*:h-auto">
        <Button variant="outline" onClick={() => add()}>
          <Plus />
          {t('videoEditor.textPanel.addBlank')}
        </Button>
        <Button variant="outline" onClick={() => isChoosingTemplate.set(true)}>
          <LayoutTemplate />
          {t('videoEditor.templates.title')}
        </Button>
      </div>
      <PresetGroup label={t('videoEditor.textPanel.presetsLabel')} columnRem={7.5}>
        {PRESETS.map((preset) => {
          // The offset counts from the middle of the picture and is negative above it: presetTitle
          // has -640, presetCaption 500.
          const { text, offsetY } = TEXT_PRESETS[preset]
          return (
            <button
              key={preset}
              type="button"
              className="focus-ring grid gap-1.5 rounded-xl border border-input p-1.5 text-sm transition-colors hover:border-primary"
              onClick={() => add(text, offsetY, preset === 'presetCaption' ? addSubtitle : addText)}
            >
              <TextSample text={text} />
              {t(`videoEditor.textPanel.${preset}`)}
            </button>
          )
        })}
      </PresetGroup>
    </EditorPanel>
  )
}

/**
 * Shows font, weight and colours of a preset but not its size: a title of 108 and a note of 56 are
 * both drawn small, so that they fit tiles of one height. It is hidden from screen readers because
 * the button's own label names the preset.
 */
const TextSample = ({ text }: { text: TextSpec }) => {
  const { content, fontFamily, fontWeight, color, background, stroke } = text
  return (
    <span
      aria-hidden
      className="grid h-16 forced-color-adjust-none place-items-center rounded-lg bg-neutral-400 px-2"
    >
      <span
        className="max-w-full truncate rounded-sm px-1 text-sm"
        style={{
          fontFamily,
          fontWeight,
          color,
          background: background ?? undefined,
          WebkitTextStroke: stroke ? `0.5px ${stroke}` : undefined,
        }}
      >
        {content}
      </span>
    </span>
  )
}
