/*
 * Shows a menu at the point of the last right press, with one set of commands for clips and
 * another for the lanes. The caller owns the place and whether the menu is open; a command gets
 * the editor's work, both to tell if it is possible and to run. Each label comes from the command
 * itself, so a new entry only has to be added to a group.
 */
import { useTranslation } from 'react-i18next'
import { Menu, MenuItem, MenuPopup, MenuSeparator } from '../../../kit/overlays/Menu'
import { useWork } from '../../../project/work'
import { keysText } from '../../../timeline/keys'
import { editorWork } from '../work/editorWork'
import { COMMANDS, type EditorCommand, SPLIT_THIS } from './commands'
import { timelineStop } from './timelineStop'

/** Groups of commands, with a line between them. */
const COMMANDS_OF: Record<TimelineMenuPlace['on'], EditorCommand[][]> = {
  clip: [
    [COMMANDS.cut, COMMANDS.copy, COMMANDS.paste],
    [COMMANDS.duplicate, SPLIT_THIS, COMMANDS.detach],
    [COMMANDS.ripple, COMMANDS.delete],
  ],
  lanes: [
    [COMMANDS.paste, COMMANDS.selectAll],
    [COMMANDS.addTrack, COMMANDS.addAudioTrack],
  ],
}
/**
 * Compared by identity, so these must be the very objects that stand in the groups above.
 */
const DANGEROUS: EditorCommand[] = [COMMANDS.ripple, COMMANDS.delete]

/** Where the user has pressed the right button. */
export interface TimelineMenuPlace {
  /**
   * Picks the groups of commands, and so must be a key of `COMMANDS_OF`.
   */
  on: 'clip' | 'lanes'
  /**
   * Measured from the window's corner, as `clientX` and `clientY` are, not from the lanes.
   */
  x: number
  y: number
}

interface TimelineMenuProps {
  /** The last one, for the menu takes a moment to go. */
  place: TimelineMenuPlace
  open: boolean
  onClose(): void
}

/** What can be done with the selected clips, or else with the lanes. */
export function TimelineMenu({ place, open, onClose }: TimelineMenuProps) {
  const { t } = useTranslation()
  const work = useWork(editorWork)
  // The popup wants something with a rectangle to stand at, so the pointer is passed off as an
  // element of no width and height.
  const pointer = { getBoundingClientRect: () => new DOMRect(place.x, place.y, 0, 0) }
  return (
    <Menu open={open} onOpenChange={onClose}>
      <MenuPopup
        anchor={pointer}
        align="start"
        sideOffset={0}
        className="w-64"
        finalFocus={timelineStop} // the clip may be gone
      >
        {COMMANDS_OF[place.on].map((group, index) => (
          <div key={group[0]?.labelKey}>
            {index > 0 && <MenuSeparator />}
            {group.map((command) => (
              <MenuItem
                key={command.labelKey}
                variant={DANGEROUS.includes(command) ? 'destructive' : 'default'}
                disabled={!command.isPossible(work)}
                onClick={() => command.run(work)}
              >
                <command.icon />
                <span className="grow">{t(command.labelKey)}</span>
                {command.keys && (
                  <kbd className="font-sans text-muted-foreground text-xs">
                    {keysText(command.keys)}
                  </kbd>
                )}
              </MenuItem>
            ))}
          </div>
        ))}
      </MenuPopup>
    </Menu>
  )
}
