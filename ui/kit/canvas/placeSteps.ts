import type { InternalNode, Node } from '@xyflow/react'
import type { CSSProperties } from 'react'
import { LEAST_ROOM } from './canvasView'

const BESIDE = 48
const BELOW = 28

/** The step that another one stands below, and how far. */
export interface Above {
  id: string
  gap: number
}

export type Step = Node<{ above?: Above }>

interface Column {
  width: number
  /** The types of the steps, which are their ids too. */
  steps: string[]
  /** To the next column. */
  gap?: number
}

export const makeStep = (
  type: string,
  position: Node['position'],
  width: number,
  data: Step['data'] = {},
  id = type,
): Step => ({
  id,
  type,
  position,
  data,
  style: { width, cursor: 'default' }, // steps can't be dragged
})

/** Tells a step how high it may be; null for as high as the window. */
export const withRoom = <Placed extends Pick<Step, 'style'>>(
  step: Placed,
  room: number | null,
) => ({
  ...step,
  style: { ...step.style, '--room': room === null ? undefined : `${room}px` } as CSSProperties,
})

/** Puts the steps of a workflow in columns, from left to right. */
export function placeSteps(columns: Column[]): Step[] {
  let x = 0
  return columns.flatMap(({ width, steps, gap = BESIDE }) => {
    const left = x
    x += width + gap
    return steps.map((type, row) => {
      const id = steps[row - 1]
      const above = id && { id, gap: BELOW }
      const step = makeStep(type, { x: left, y: 0 }, width, above ? { above } : {})
      return row < steps.length - 1 ? withRoom(step, LEAST_ROOM) : step
    })
  })
}

/** Where a step stands now, as steps grow. */
export function placeBelow({ id, gap }: Above, steps: Map<string, InternalNode>): number {
  const above = steps.get(id)
  return (above?.position.y ?? 0) + (above?.measured.height ?? 0) + gap
}

export const isInPlace = ({ position, data }: Step, steps: Map<string, InternalNode>): boolean =>
  !data.above || position.y === placeBelow(data.above, steps)
