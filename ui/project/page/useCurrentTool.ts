import { useLocation } from '@tanstack/react-router'
import { findToolByPath, type ProjectTool } from '../tools'

/** The tool that the address names. */
export const useCurrentTool = (): ProjectTool | null =>
  findToolByPath(useLocation().pathname.replace(/\/$/, ''))
