/*
 * Lists the edit tools, and below them offers what can be done with the edits as a whole:
 * promoting a part's own edits, applying the video's edits to all others, and setting the export
 * format. The chosen tool is held by the parent and changed through onToolChange. The dots beside
 * the tools come from the target, whereas the save status goes by the edits of the whole video, so
 * the two can differ.
 */
import { useAtom } from '@xstate/store-react'
import { Check, Layers } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { EDIT_TOOL_IDS, type EditToolId, videoEditedTools } from '../../../../common/scenes/edits'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { isSaveFailing } from '../../../project/backgroundSaves'
import { EditedDot } from '../../../timeline/EditedDot'
import { isLocked, type SceneVideo } from '../work/sceneVideo'
import { useSceneDetectorStore } from '../work/sceneWork'
import { ApplyAllDialog } from './ApplyAllDialog'
import { ExportSettingsPopover } from './ExportSettingsPopover'
import { EDIT_TOOLS } from './editTools'
import type { PartTarget } from './usePartTargeting'

interface ToolSidebarProps {
  video: SceneVideo
  tool: EditToolId
  target: PartTarget
  onToolChange(tool: EditToolId): void
}

/** What can be changed, and what else can be done with the changes. */
export function ToolSidebar({ video, tool, target, onToolChange }: ToolSidebarProps) {
  const { t } = useTranslation()
  const { state, actions } = useSceneDetectorStore()
  // Null while the whole video is the target. Applying to all is offered just then, and also needs
  // a second video and a tool other than trim.
  const { segmentNumber } = target
  // Turns off promoting and applying to all. The export settings go by a running save instead,
  // since they are not tied to this video.
  const isOff = isLocked(state, video.path)
  return (
    <div className="flex w-60 shrink-0 flex-col gap-3 overflow-y-auto border-e p-3">
      <nav aria-label={t('editWorkflow.toolbar')} className="grid gap-0.5">
        {EDIT_TOOL_IDS.map((id) => (
          <EditToolButton
            key={id}
            id={id}
            active={id === tool}
            edited={target.toolDots.includes(id)}
            onSelect={onToolChange}
          />
        ))}
      </nav>
      <div className="mt-auto grid gap-2">
        {target.hasOwnEdits && (
          <Button variant="outline" disabled={isOff} onClick={target.handlePromote}>
            <Layers />
            {t('editWorkflow.promoteSegment')}
          </Button>
        )}
        {state.videos.length > 1 && tool !== 'trim' && segmentNumber === null && (
          <ApplyAllDialog
            video={video}
            others={state.videos.filter(({ path }) => path !== video.path)}
            disabled={isOff}
            onConfirm={() => actions.handleApplyEditsToAll(video.path)}
          />
        )}
        <div className="flex items-center gap-2 text-muted-foreground text-sm">
          <ExportSettingsPopover
            settings={state.settings}
            disabled={state.run !== null}
            onChange={actions.handleSettingsChange}
          />
          <SaveStatus saving={state.run !== null} edited={videoEditedTools(video).length > 0} />
        </div>
      </div>
    </div>
  )
}

/**
 * Chooses one of four outcomes, and the order of the checks matters: a running save comes before
 * all else, then a video without edits, then a failing save, and what is left counts as saved.
 */
function SaveStatus({ saving, edited }: { saving: boolean; edited: boolean }) {
  const { t } = useTranslation()
  const isFailing = useAtom(isSaveFailing)
  // Comes before the check for failure, so a video with nothing to save says so even while saving
  // fails.
  if (!saving && !edited) return t('editWorkflow.noEdits')
  if (!saving && isFailing) return null // the message about that says why
  return (
    <>
      {saving ? (
        <Spinner className="size-4" />
      ) : (
        <Check aria-hidden className="size-4 text-success-foreground" />
      )}
      {t(saving ? 'editWorkflow.saving' : 'editWorkflow.draftSaved')}
    </>
  )
}

interface EditToolButtonProps {
  id: EditToolId
  active: boolean
  edited: boolean
  onSelect(id: EditToolId): void
}

/**
 * An inactive button passes undefined, not false, for aria-current. React would write false out as
 * an attribute, and the aria-[current] styles, which ask just whether it is there, would then mark
 * each button as active.
 */
function EditToolButton({ id, active, edited, onSelect }: EditToolButtonProps) {
  const { t } = useTranslation()
  const Icon = EDIT_TOOLS[id]
  return (
    <Button
      variant="ghost"
      className="h-9 w-full justify-start px-2.5 font-normal aria-[current]:bg-accent aria-[current]:font-medium aria-[current]:text-accent-foreground sm:h-9"
      aria-current={active || undefined}
      onClick={() => onSelect(id)}
    >
      <Icon />
      {t(`editWorkflow.tool.${id}`)}
      {edited && <EditedDot />}
    </Button>
  )
}
