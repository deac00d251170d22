import { useState } from 'react'
import { mediaUrl } from '../kit/localFiles'

/**
 * The address of a local video for one player. The file may be another one than a moment ago, and browsers
 * play a known address from memory.
 */
export function useFreshMediaUrl(path: string): string {
  const [openedAt] = useState(Date.now)
  return `${mediaUrl(path)}#${openedAt}`
}
