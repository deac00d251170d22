/*
 * Joins the title work, the export canvas and the editor into one page. The state and the plan
 * come from useTitlePlan and reach the nodes through a context, together with openEditor. The
 * canvas names videos by path, and onExport turns those paths into ids in the order of the list
 * before it starts a render.
 */
import { useDeferredValue, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useOpenProject } from '../../../project/activeProject'
import {
  ExportWorkflowCanvas,
  exportNodeTypes,
} from '../../../project/exportWorkflow/ExportWorkflowCanvas'
import { useNews } from '../../../project/work'
import { TitleEditorModal } from '../editor/TitleEditorModal'
import { titleWork } from '../work/titleWork'
import { TitleDesignNode } from './TitleDesignNode'
import { TitleExportNode } from './TitleExportNode'
import { TitleResultsNode } from './TitleResultsNode'
import { TitleVideosNode } from './TitleVideosNode'
import { TitleWorkflowContext, useTitlePlan } from './titleWorkflow'
import { useTitleCardOutputs } from './useTitleCardOutputs'

/**
 * Made once, outside of the component: React mounts a component anew when its type changes, so
 * node types made in each render could lose their state.
 */
const TITLE_NODE_TYPES = exportNodeTypes({
  videos: TitleVideosNode,
  edit: TitleDesignNode,
  export: TitleExportNode,
  results: TitleResultsNode,
})

/** From finished videos to videos with titles. */
export function TitleWorkflowCanvas() {
  const { t } = useTranslation()
  const project = useOpenProject()
  const titles = useTitlePlan()
  const { state, actions, designed, plan } = titles
  const { videos, rendering, run, summary } = state
  const { outputs, markReset } = useTitleCardOutputs(project, rendering)
  const [editedPath, setEditedPath] = useState<string | null>(null)

  // Also called by the editor when it moves to another video, so that the selected video and the
  // one on screen stay the same. With null the editor closes and the selection stays as it was.
  function openEditor(path: string | null) {
    const video = videos.find((one) => one.path === path)
    if (video) actions.handleSelectVideo(video.id)
    setEditedPath(path)
  }
  function reset() {
    actions.handleStartOver()
    setEditedPath(null)
    markReset()
  }
  const workflow = { ...titles, openEditor }
  // Has a provider of its own although there is one around it below. A canvas that is held back
  // thus reads the workflow it was made with; through the outer one alone, each edit would still
  // reach its nodes at once.
  const canvas = (
    <TitleWorkflowContext value={workflow}>
      <ExportWorkflowCanvas
        id="title-workflow"
        texts="titleWorkflow"
        nodeTypes={TITLE_NODE_TYPES}
        hasVideos={videos.length > 0}
        hasWork={designed.length > 0}
        plan={plan}
        needsEditing={
          !state.templateReady || state.startTooLate || state.missingPictures.length > 0
        }
        isBusy={rendering}
        run={run}
        summary={summary}
        hasNews={useNews(titleWork)}
        onExport={(paths) =>
          actions.handleRenderOnly(
            videos.filter(({ path }) => paths.includes(path)).map(({ id }) => id),
          )
        }
        onCancel={actions.handleCancel}
        news={
          run
            ? t('titleWorkflow.exportingProgress', {
                current: run.done + 1,
                total: run.videos.length,
              })
            : t('titleWorkflow.resultsTitle', { count: outputs.length })
        }
        files={outputs}
        onReset={reset}
      />
    </TitleWorkflowContext>
  )
  // While the editor lies over it, no letter that is typed there waits for a list of hundreds.
  const behindEditor = useDeferredValue(editedPath === null ? null : canvas)
  // When the editor opens, the deferred value may still be null, and the current canvas fills in.
  // The editor itself reads the outer context, which is never held back.
  return (
    <TitleWorkflowContext value={workflow}>
      {(editedPath !== null && behindEditor) || canvas}
      <TitleEditorModal activePath={editedPath} onActivePathChange={openEditor} />
    </TitleWorkflowContext>
  )
}
