/*
 * Draws the bar above the editor out of the open project's work, and holds no state of its own.
 * The name and the two undo flags come from atoms of that work, and typing or pressing goes back
 * through its `actions`. The name field shows what the atom says, so a rename is seen only once it
 * has gone through the work. Both sides of the field grow alike, which keeps it in the middle.
 */
import { useAtom } from '@xstate/store-react'
import { ArrowLeft } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Input } from '../../../kit/controls/Input'
import { Link } from '../../../kit/Link'
import { useOpenProject } from '../../../project/activeProject'
import { projectLandingRoute } from '../../../project/tools'
import { useWork } from '../../../project/work'
import { UndoRedoBar } from '../../../timeline/UndoRedoBar'
import { ToolSearch } from '../search/ToolSearch'
import { editorWork } from '../work/editorWork'
import { SaveStatusBadge } from './SaveStatusBadge'

/** Leads back to the project, finds tools, and names the video. `children` stand at its end. */
export function EditorTopBar({ children }: { children?: ReactNode }) {
  const { t } = useTranslation()
  const { id } = useOpenProject()
  // `work` keeps the atoms that are left beside the actions. Two of them are read by hooks within
  // the markup below, so that markup must not come to depend on a condition or an early return.
  const { actions, ...work } = useWork(editorWork)
  const name = useAtom(work.projectName)
  return (
    <header className="flex h-12 shrink-0 items-center gap-3 border-b px-3">
      <div className="flex flex-1 gap-1">
        <Button variant="ghost" size="sm" render={<Link {...projectLandingRoute(id)} />}>
          <ArrowLeft />
          {t('videoEditor.back')}
        </Button>
        <ToolSearch />
      </div>
      <Input
        size="sm"
        className="w-56"
        aria-label={t('videoEditor.projectName')}
        placeholder={t('videoEditor.projectName')}
        value={name}
        onChange={({ currentTarget }) => actions.rename(currentTarget.value)}
      />
      <div className="flex flex-1 items-center justify-end gap-3">
        <div className="me-auto">
          <SaveStatusBadge />
        </div>
        <UndoRedoBar
          canUndo={useAtom(work.canUndo)}
          canRedo={useAtom(work.canRedo)}
          onUndo={actions.undo}
          onRedo={actions.redo}
        />
        {children}
      </div>
    </header>
  )
}
