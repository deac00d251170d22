/*
 * Lays out a titled card with a description, and its content below.
 */
import type { ReactNode } from 'react'
import { Card, CardDescription, CardHeader, CardPanel, CardTitle } from '../../../kit/controls/Card'

interface SettingsCardProps {
  title: string
  description: string
  children?: ReactNode
}

/**
 * The title is rendered as an h2, so the card takes part in the heading outline of the page.
 * Without children the panel is left out, rather than leaving an empty one.
 */
export const SettingsCard = ({ title, description, children }: SettingsCardProps) => (
  <Card>
    <CardHeader>
      <CardTitle render={<h2>{title}</h2>} />
      <CardDescription>{description}</CardDescription>
    </CardHeader>
    {children && <CardPanel className="grid gap-4">{children}</CardPanel>}
  </Card>
)
