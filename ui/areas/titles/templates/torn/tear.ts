import { clamp01, NUMBERS } from '../../../../../common/arithmetic'
import { TEAR, tearEdge } from '../../../../../common/titles/tornTitle'

const ROWS = Array.from({ length: 160 }, (_, row) => row / 159)

const polygon = (points: (readonly [x: number, y: number])[]) =>
  `polygon(${points.map((point) => point.map((share) => `${+(clamp01(share) * 100).toFixed(2)}%`).join(' ')).join()})`

/** The edge of the tear from the top of the box to its foot, once so much of it is done. */
const edgeAt = (torn: number, shift = 0) =>
  ROWS.map((y) => [tearEdge(NUMBERS, y) - (1 + TEAR.slant) * torn - shift, y] as const)

/** What is still there of the box. */
export const keptByTear = (torn: number) =>
  torn > 0 ? polygon([[0, 0], ...edgeAt(torn), [0, 1]]) : undefined

/** Where the paper shows along the edge. */
export const fringeOfTear = (torn: number) =>
  polygon([...edgeAt(torn), ...edgeAt(torn, TEAR.fringe).reverse()])
