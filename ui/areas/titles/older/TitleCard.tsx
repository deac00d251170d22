/*
 * Gives the parts of the title editor a common frame, a section with a heading, an optional
 * description and a grid for the content.
 */
import type { ReactNode } from 'react'
import { Card, CardDescription, CardHeader, CardPanel, CardTitle } from '../../../kit/controls/Card'

interface TitleCardProps {
  title: string
  /**
   * Without it no description element is drawn, as when no video is selected.
   */
  description?: string
  className?: string
  children: ReactNode
}

/** A part of the screen. */
export const TitleCard = ({ title, description, className, children }: TitleCardProps) => (
  <Card className={className} render={<section />}>
    <CardHeader>
      <CardTitle>
        <h2>{title}</h2>
      </CardTitle>
      {description && <CardDescription className="wrap-anywhere">{description}</CardDescription>}
    </CardHeader>
    <CardPanel className="grid grid-cols-1 gap-4">{children}</CardPanel>
  </Card>
)
