import type { RouteComponent } from '@tanstack/react-router'
import type { ParseKeys } from 'i18next'
import type { LucideIcon } from 'lucide-react'
import type { PoolKey } from '../../common/videos'
import type en from '../i18n/en.json'
import type { OpenProject } from './work'

const WORKFLOW_TOOL_ORDER = [
  'voice-workflow',
  'scene-workflow',
  'video-workflow',
  'title-workflow',
  'tiktok-workflow',
] as const
export type WorkflowId = (typeof WORKFLOW_TOOL_ORDER)[number]

/** The tools that hand on files. */
export type GiverId = WorkflowId | 'tiktok-downloader' | 'video-editor'

type TextGroup = keyof typeof en.tools
export type StepKey = Extract<
  ParseKeys,
  `${string}Workflow.step${number}` | `workflow.step${number}`
>

export type MadeFiles = 'video' | 'voice'

/** How a tool takes in files that another one has made. */
export interface Receiver {
  /** The tools that offer it as their next step. */
  from: readonly GiverId[]
  takes: readonly MadeFiles[]
  /** Says there what it does with the files. */
  descriptionKey: ParseKeys
  /** Where the user chooses between pools: those for files of each kind. */
  pools?: Record<MadeFiles, readonly PoolKey[]>
  /** Its screen may be closed, so what it adds to is the area's work. */
  add(project: OpenProject, paths: string[], place?: Place): void
}

interface Place {
  pool: PoolKey
  /** With it, only what isn't there yet is added, and in the place of these. */
  earlierFiles?: EarlierFiles
}

/** The names of a file's earlier versions, by its path. */
export type EarlierFiles = Record<string, string[]>

/** A tool that every project has. */
export interface ProjectTool {
  /** Also the last segment of its route. */
  id: string
  routeTo: `/projects/$projectId/${string}`
  icon: LucideIcon
  nameKey: ParseKeys
  /** A shorter name for menus. */
  menuNameKey?: ParseKeys
  descriptionKey: ParseKeys
  /** The feature flag that must be on. */
  flag?: string
  screen: RouteComponent
  /** Null where no files can be handed to it. */
  receive: Receiver | null
  /** What the tutorial tells of a workflow, each with its description under the same key. */
  steps: readonly StepKey[]
}

type Own = Pick<ProjectTool, 'icon' | 'screen' | 'receive' | 'flag'>

export const tool = (id: string, texts: TextGroup, own: Own): ProjectTool => ({
  id,
  routeTo: `/projects/$projectId/${id}`,
  nameKey: `tools.${texts}.name`,
  descriptionKey: `tools.${texts}.description`,
  steps: [],
  ...own,
})

/** A tool that is a canvas of steps. */
export const workflow = (
  id: WorkflowId,
  texts: Extract<TextGroup, `${string}Workflow`>,
  own: Own & Pick<ProjectTool, 'steps'>,
): ProjectTool => ({
  ...tool(id, texts, own),
  menuNameKey: `tools.${texts}.menuName`,
  steps: own.steps,
})

export const isWorkflowTool = ({ id }: Pick<ProjectTool, 'id'>): boolean => id.endsWith('-workflow')

/** As every list shows them: the workflows in the order of the work, then the others. */
export function inToolOrder<Tool extends Pick<ProjectTool, 'id'>>(tools: readonly Tool[]): Tool[] {
  const workflows = WORKFLOW_TOOL_ORDER.flatMap((id) => tools.filter((tool) => tool.id === id))
  return [...workflows, ...tools.filter((tool) => !isWorkflowTool(tool))]
}

export const findToolByPath = (tools: readonly ProjectTool[], path: string): ProjectTool | null =>
  tools.find(({ id }) => path.endsWith(`/${id}`)) ?? null

/** Where a project opens. */
export const projectLandingRoute = (projectId: string) => ({
  to: '/projects/$projectId/video-workflow' as const,
  params: { projectId },
})
