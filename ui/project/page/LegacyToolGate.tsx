import { Navigate } from '@tanstack/react-router'
import type { ReactNode } from 'react'
import { useProjectTools } from '../area'
import { legacyToolReplacement, useLegacyToolsWindow } from '../legacyTools'
import type { ProjectTool } from '../tools'
import { LegacyToolNotice } from './LegacyToolNotice'

interface LegacyToolGateProps {
  tool: ProjectTool
  projectId: string
  /** The tool's own screen. */
  children: ReactNode
}

/** Lets the user into a retired tool until its closing day; from then on leads to its successor. */
export function LegacyToolGate({ tool, projectId, children }: LegacyToolGateProps) {
  const { available, closesAt } = useLegacyToolsWindow()
  const successor = useProjectTools().find(({ id }) => id === legacyToolReplacement[tool.id])
  if (!successor) return null
  if (!available) return <Navigate to={successor.routeTo} params={{ projectId }} replace />
  return (
    <>
      <LegacyToolNotice
        key={tool.id}
        tool={tool}
        successor={successor}
        projectId={projectId}
        closesAt={closesAt}
      />
      {children}
    </>
  )
}
