/*
 * Shows a status as a round badge, whose colours follow from its tone.
 */
import type { ReactNode } from 'react'
import { Badge } from './Badge'

/**
 * The keys are the tones that callers may name, the values the variants of Badge that they stand
 * for.
 */
const TONES = {
  success: 'success',
  progress: 'info',
  danger: 'error',
  neutral: 'secondary',
} as const

interface StatusBadgeProps {
  tone: keyof typeof TONES
  label: string
  icon?: ReactNode
  /** Turns the icon. */
  spinning?: boolean
}

export const StatusBadge = ({ tone, label, icon, spinning }: StatusBadgeProps) => (
  <Badge
    variant={TONES[tone]}
    className={`rounded-full px-2 sm:px-2 ${spinning ? '[&_svg]:animate-spin' : ''}`}
  >
    {icon}
    {label}
  </Badge>
)
