import { useMatches } from '@tanstack/react-router'
import { useProjectTools } from '../area'
import { findToolByPath, type ProjectTool } from '../tools'

/** The tool whose screen is shown; while another one is loaded, the address names that already. */
export function useCurrentTool(): ProjectTool | null {
  const path = useMatches({ select: (matches) => matches.at(-1)?.pathname ?? '' })
  return findToolByPath(useProjectTools(), path.replace(/\/$/, ''))
}
