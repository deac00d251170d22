/*
 * Lays out the buttons for frequent commands, the switches for snapping and lane size, and the
 * zoom controls in one row. Each command button takes its label, icon, keys and action from its
 * command object. The switches read and write shared atoms directly, so no callbacks are passed
 * in; the timeline view reads the same lane size to set its heights. The row is also the container
 * whose width decides which buttons still show words.
 */
import { useAtom } from '@xstate/store-react'
import { Magnet, Rows2, Rows3 } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { Toggle } from '../../../kit/controls/Toggle'
import { Tooltip, TooltipPopup, TooltipTrigger } from '../../../kit/overlays/Tooltip'
import { useWork } from '../../../project/work'
import { keysText } from '../../../timeline/keys'
import type { TimelineZoom } from '../../../timeline/timelineZoom'
import { ZoomControls } from '../../../timeline/ZoomControls'
import { hasLargeLanes, isSnapping } from '../work/editorView'
import { editorWork } from '../work/editorWork'
import { COMMANDS, type EditorCommand } from './commands'
import { useIsPossible } from './useIsPossible'

/** What the user does most. */
export function TimelineToolbar({ zoom }: { zoom: TimelineZoom }) {
  const { t } = useTranslation()
  const snapping = useAtom(isSnapping)
  const isLarge = useAtom(hasLargeLanes)
  // Names what a press would change to, not what is on now: while the lanes are large, the label
  // is `rowsComfortable`.
  const rowsLabel = t(`videoEditor.timeline.${isLarge ? 'rowsComfortable' : 'rowsLarge'}`)
  return (
    <div className="@container/bar flex shrink-0 items-center gap-1 overflow-x-auto border-b px-2 py-1">
      <CommandButton command={COMMANDS.split} word="last" />
      <CommandButton command={COMMANDS.trimStart} />
      <CommandButton command={COMMANDS.trimEnd} />
      <Separator />
      <CommandButton command={COMMANDS.delete} word="last" />
      <CommandButton command={COMMANDS.ripple} word="last" />
      <CommandButton command={COMMANDS.duplicate} />
      <CommandButton command={COMMANDS.detach} />
      <Separator />
      <CommandButton command={COMMANDS.addTrack} word="first" />
      <CommandButton command={COMMANDS.addAudioTrack} word="first" />
      <div className="ms-auto flex items-center gap-1">
        <Toggle
          size="sm"
          pressed={snapping}
          onPressedChange={isSnapping.set}
          title={`${t('videoEditor.timeline.snap')} (N)`}
          aria-label={t('videoEditor.timeline.snap')}
        >
          <Magnet />
        </Toggle>
        <Toggle
          size="sm"
          pressed={isLarge}
          onPressedChange={hasLargeLanes.set}
          title={rowsLabel}
          aria-label={rowsLabel}
        >
          {isLarge ? <Rows2 /> : <Rows3 />}
        </Toggle>
        <Separator />
        <ZoomControls zoom={zoom} />
      </div>
    </div>
  )
}

const Separator = () => <div className="mx-1 h-5 w-px shrink-0 bg-border" />

interface CommandButtonProps {
  command: EditorCommand
  /** Says what it does, not only when it is pointed at. Where there is little room, some words go first. */
  word?: keyof typeof WORDS
}

/**
 * Measured on the toolbar, not on the window. At 60rem the `first` words are gone and the `last`
 * ones still show; below 54rem both are gone. They are hidden from sight alone, so a screen reader
 * still finds a name for the button.
 */
const WORDS = { first: '@max-[68rem]/bar:sr-only', last: '@max-[54rem]/bar:sr-only' }

/**
 * Without a word it is an icon whose label is handed to `IconAction`. With one, the button shows
 * the shorter `wordKey` where the command has it, and the tooltip gives the full label and the
 * keys.
 */
function CommandButton({ command, word }: CommandButtonProps) {
  const { t } = useTranslation()
  const work = useWork(editorWork)
  const isPossible = useIsPossible(command)
  const label = t(command.labelKey)
  const keys = command.keys && keysText(command.keys)
  const Icon = command.icon
  // Shared by both forms below, so that they can't differ in when they are disabled or what they
  // run.
  const button = { disabled: !isPossible, onClick: () => command.run(work) }
  // All hooks are called above this return, and must stay there to run in the same order for both
  // forms.
  if (!word) {
    return (
      <IconAction size="icon-sm" label={label} keys={keys} {...button}>
        <Icon />
      </IconAction>
    )
  }
  return (
    <Tooltip>
      <TooltipTrigger render={<Button variant="ghost" size="sm" {...button} />}>
        <Icon />
        <span className={WORDS[word]}>{t(command.wordKey ?? command.labelKey)}</span>
      </TooltipTrigger>
      <TooltipPopup>{keys ? `${label} (${keys})` : label}</TooltipPopup>
    </Tooltip>
  )
}
