import { useLocation } from '@tanstack/react-router'
import { useProjectTools } from '../area'
import { findToolByPath, type ProjectTool } from '../tools'

/** The tool that the address names. */
export function useCurrentTool(): ProjectTool | null {
  return findToolByPath(useProjectTools(), useLocation().pathname.replace(/\/$/, ''))
}
