import type { RouteComponent } from '@tanstack/react-router'
import { type ComponentType, createContext, useContext } from 'react'
import type en from '../i18n/en.json'
import { inToolOrder, type ProjectTool } from './tools'
import type { ProjectWork } from './work'

/** What an area of the application offers. Each says so in its `area.ts`; `ui/app/areas.ts` has the list. */
export interface Area {
  /** Its screens outside of projects, by their addresses. */
  screens: Record<string, Screen>
  /** Its tools in every project. */
  tools: ProjectTool[]
  /** What it does in an open project, whatever screen the user is on. */
  work: ProjectWork | null
  /** Where the videos lie that it makes in a project. */
  outputs: OutputFolder | null
  /** What it does as long as somebody is signed in, whatever project is open. It draws nothing in the frame. */
  whileSignedIn?: ComponentType
  /** Whether something of it is under way elsewhere, such as on the service, that an update would disturb. */
  isBusyElsewhere?(): boolean
}

export type OutputSource = keyof typeof en.workflowOutputs.source

/** Where an area's videos lie in a project, for the other areas that go on with them. */
export interface OutputFolder {
  source: OutputSource
  /** Its name in the project. */
  folder: string
  /** There is a folder in it for each video that they were made from. */
  hasFolders?: boolean
  /** The tool that makes them. */
  toolId: string
  /** They were online before, so nobody has to back them up. */
  isOnline?: boolean
}

/** For an area without a part in projects. */
export const SCREENS_ONLY = { tools: [], work: null, outputs: null }

interface Screen {
  component: RouteComponent
  /** Checks what an address may bring along after "?". */
  validateSearch?(search: Record<string, unknown>): object
}

/** The areas, for all that may not know them by name. */
export const AreasContext = createContext<readonly Area[]>([])

export const useAreas = (): readonly Area[] => useContext(AreasContext)

export const toolsOf = (areas: readonly Area[]): ProjectTool[] =>
  inToolOrder(areas.flatMap(({ tools }) => tools))

export const useProjectTools = (): ProjectTool[] => toolsOf(useAreas())
