import { createContext, useContext } from 'react'
import type { ProjectFile } from '../../../common/projects'
import type { ExportPlan } from './exportPlan'
import type { ExportedVideo, ExportRun, ExportSummary } from './videoExport'

/** The step where the user most likely goes on. Its button is the only one that stands out. */
type DueStep = 'videos' | 'edit' | 'export' | 'next' | null

/** A workflow for many videos: the user works on each of them, and exports them all. */
export interface ExportWorkflow {
  id: 'scene-workflow' | 'title-workflow'
  /** The group of its texts. */
  texts: 'sceneWorkflow' | 'titleWorkflow'
  hasVideos: boolean
  /** The user has made something of them, which would be lost with them. */
  hasWork: boolean
  plan: ExportPlan<ExportedVideo>
  /** Something has to be put right in the editor before anything can be exported. */
  needsEditing?: boolean
  due: DueStep
  isBusy: boolean
  /** The export that is under way. */
  run: ExportRun | null
  /** Of the last one, until the list changes. */
  summary: ExportSummary | null
  /** It has ended since the user was here last, or before their eyes. */
  hasNews: boolean
  onExport(paths: string[]): void
  onCancel(): void
  /** Leads to the results, and says how they are coming on. */
  news: string
  /** What was exported since the workflow was last started over. */
  files: ProjectFile[]
  /** Their paths, in the order in which another tool goes on with them. */
  pathsInOrder: string[]
  /** What the last export has made, with those that it went on with, where that isn't all. */
  newPaths: string[] | null
}

/** What each area says of its own; the rest follows from it. */
export type OwnWorkflow = Omit<ExportWorkflow, 'due' | 'pathsInOrder' | 'newPaths'>

export function dueStep(workflow: OwnWorkflow): DueStep {
  const { hasVideos, plan, needsEditing, run, summary, files } = workflow
  if (run) return null
  if (!hasVideos) return 'videos'
  const isLeftOver = plan.offered.length > 0 && summary?.isComplete === false
  if (plan.due.length > 0 || isLeftOver) return needsEditing ? 'edit' : 'export'
  if (plan.untouched.length > 0 && !summary) return 'edit'
  return files.length > 0 ? 'next' : null
}

export const ExportWorkflowContext = createContext<ExportWorkflow | null>(null)

/** For the nodes of its canvas. */
export function useExportWorkflow(): ExportWorkflow {
  const workflow = useContext(ExportWorkflowContext)
  if (!workflow) throw new Error('A node stands outside of its workflow.')
  return workflow
}
