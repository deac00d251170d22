import { type Edge, MarkerType } from '@xyflow/react'

/** Of steps, and of the arrows that start there, unless a colour tells them from others of their kind. */
export const STEP_COLOR = '#8d8592'

/**
 * An arrow between two steps, in full colour once the first has what the second needs. It moves only
 * while something happens between them: without a graphics card that keeps a processor core busy.
 */
export function makeWorkflowEdge(
  source: string,
  target: string,
  color: string,
  active: boolean,
  animated = false,
): Edge {
  const stroke = active ? color : fade(color)
  return {
    id: `${source}-${target}`,
    source,
    target,
    animated,
    markerEnd: { type: MarkerType.ArrowClosed, width: 18, height: 18, color: stroke },
    style: { stroke, strokeWidth: 1.5 },
  }
}

/** Mixes the colour into the background, since a translucent arrow head would show its line. */
function fade(color: string): string {
  const background = document.documentElement.classList.contains('dark') ? 10 : 255
  const channels = [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16))
  return `#${channels
    .map((channel) => Math.round(channel * 0.45 + background * 0.55))
    .map((channel) => channel.toString(16).padStart(2, '0'))
    .join('')}`
}
