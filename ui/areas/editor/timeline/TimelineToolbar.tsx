import { useAtom } from '@xstate/store-react'
import { Magnet, Rows2 } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { Toggle } from '../../../kit/controls/Toggle'
import { useWork } from '../../../project/work'
import { keysText } from '../../../timeline/keys'
import type { TimelineZoom } from '../../../timeline/timelineZoom'
import { usePlayerTime } from '../../../timeline/usePlayerTime'
import { ZoomControls } from '../../../timeline/ZoomControls'
import { isSnapping } from '../work/editorView'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { COMMANDS, type EditorCommand } from './commands'

/** What the user does most, with the keys that do the same. */
export function TimelineToolbar({ zoom }: { zoom: TimelineZoom }) {
  const { t } = useTranslation()
  const snapping = useAtom(isSnapping)
  return (
    <div
      role="toolbar"
      className="flex shrink-0 items-center gap-1 overflow-x-auto border-b px-2 py-1"
    >
      <CommandButton command={COMMANDS.split} />
      <CommandButton command={COMMANDS.trimStart} />
      <CommandButton command={COMMANDS.trimEnd} />
      <CommandButton command={COMMANDS.delete} />
      <CommandButton command={COMMANDS.ripple} />
      <CommandButton command={COMMANDS.duplicate} />
      <CommandButton command={COMMANDS.detach} />
      <CommandButton command={COMMANDS.addTrack} />
      <CommandButton command={COMMANDS.addAudioTrack} />
      <div className="ms-auto" />
      <Toggle
        size="sm"
        pressed={snapping}
        onPressedChange={isSnapping.set}
        title={`${t('videoEditor.timeline.snap')} (N)`}
        aria-label={t('videoEditor.timeline.snap')}
      >
        <Magnet />
      </Toggle>
      <ZoomControls zoom={zoom} />
    </div>
  )
}

function CommandButton({ command }: { command: EditorCommand }) {
  const { t } = useTranslation()
  const work = useWork(editorWork)
  const Icon = command.icon
  return (
    <IconAction
      size="icon-sm"
      label={t(command.labelKey)}
      keys={command.keys && keysText(command.keys)}
      disabled={!useIsPossible(command)}
      onClick={() => command.run(work)}
    >
      <Icon />
    </IconAction>
  )
}

/** As the document is now, and where the video stands. */
function useIsPossible({ isPossible }: EditorCommand): boolean {
  const work = useWork(editorWork)
  useEditorDocument(() => isPossible(work))
  return usePlayerTime(work.clock.ref, () => isPossible(work))
}
