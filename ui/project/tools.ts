import type { ParseKeys } from 'i18next'
import {
  AudioLines,
  Captions,
  Download,
  type LucideIcon,
  Mic,
  Scissors,
  Send,
  SquareScissors,
  Type,
  Upload,
  Video,
  Workflow,
} from 'lucide-react'
import type en from '../i18n/en.json'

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
}

type TextGroup = keyof typeof en.tools

const tool = (id: string, texts: TextGroup, icon: LucideIcon): ProjectTool => ({
  id,
  routeTo: `/projects/$projectId/${id}`,
  icon,
  nameKey: `tools.${texts}.name`,
  descriptionKey: `tools.${texts}.description`,
})

const workflow = (
  id: `${string}-workflow`,
  texts: Extract<TextGroup, `${string}Workflow`>,
  icon: LucideIcon,
): ProjectTool => ({ ...tool(id, texts, icon), menuNameKey: `tools.${texts}.menuName` })

/** The tools of a project, in the order in which every list shows them. */
export const PROJECT_TOOLS: readonly ProjectTool[] = [
  workflow('voice-workflow', 'voiceWorkflow', AudioLines),
  workflow('scene-workflow', 'sceneWorkflow', SquareScissors),
  workflow('video-workflow', 'videoWorkflow', Workflow),
  workflow('title-workflow', 'titleWorkflow', Type),
  workflow('tiktok-workflow', 'tiktokWorkflow', Send),
  tool('video-generator', 'videoGenerator', Video),
  tool('auto-thumbnail', 'autoThumbnail', Captions),
  tool('tiktok-uploader', 'tiktokUploader', Upload),
  tool('tiktok-downloader', 'tiktokDownloader', Download),
  tool('voice-generator', 'voiceGenerator', Mic),
  tool('scene-detector', 'sceneDetector', Scissors),
]

export const isWorkflowTool = ({ id }: ProjectTool): boolean => id.endsWith('-workflow')

export const findToolByPath = (path: string): ProjectTool | null =>
  PROJECT_TOOLS.find(({ id }) => path.endsWith(`/${id}`)) ?? null

/** Where a project opens. */
export const projectLandingRoute = (projectId: string) => ({
  to: '/projects/$projectId/video-workflow' as const,
  params: { projectId },
})
