import { useLocation } from '@tanstack/react-router'
import { findToolByPath, type ProjectTool } from '../../app/tools'

/** The tool that the address names. */
export const useCurrentTool = (): ProjectTool | null =>
  findToolByPath(useLocation().pathname.replace(/\/$/, ''))
