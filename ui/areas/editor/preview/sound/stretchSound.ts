import { type Stereo, silence } from './samples'

/** Samples of a sound from one on. */
export type ReadSound = (first: number, count: number) => Promise<Stereo>

/** Some 20 milliseconds, so that the lowest voice swings in it once. */
const PIECE = 960
/** By so much a piece may come earlier or later, to go on as the last one would have. */
const REACH = 480

/** Rises from 0 to 1, and falls as softly where it is taken away from 1. */
const RISE = Float32Array.from({ length: PIECE }, (_, at) => {
  return 0.5 - 0.5 * Math.cos((Math.PI * (at + 0.5)) / PIECE)
})

/** Plays a sound faster or slower, as high as it was, from a sample on: short pieces of it blend. */
export async function* stretchSound(
  read: ReadSound,
  speed: number,
  from: number,
): AsyncGenerator<Stereo, never> {
  // A piece and what follows it are heard around their middle. Slowed down, what is new comes with the end of that,
  // and the next pieces go on with it there.
  const early = (speed < 1 ? 2 : 1) * PIECE * (1 - speed)
  const placeOf = (at: number) => Math.round(at * speed - early)
  let last = await read(placeOf(from - PIECE) + PIECE, PIECE)
  for (let at = from; ; at += PIECE) {
    const near = await read(placeOf(at) - REACH, 2 * REACH + 2 * PIECE)
    const offset = bestOffset(near, last)
    yield near.map((side, index) =>
      RISE.map((share, sample) => {
        const before = last[index]?.[sample] ?? 0
        return before + share * ((side[offset + sample] ?? 0) - before)
      }),
    ) as Stereo
    last = near.map((side) => side.slice(offset + PIECE, offset + 2 * PIECE)) as Stereo
  }
}

const STEP = 2
const COMPARED_STEP = 4

/** Where a sound is most like another one. */
function bestOffset([left, right]: Stereo, [wantedLeft, wantedRight]: Stereo): number {
  let best = { offset: REACH, likeness: 0 }
  for (let offset = 0; offset <= 2 * REACH; offset += STEP) {
    let product = 0
    let power = 1e-9
    for (let at = 0; at < PIECE; at += COMPARED_STEP) {
      const one = (left[offset + at] ?? 0) + (right[offset + at] ?? 0)
      product += one * ((wantedLeft[at] ?? 0) + (wantedRight[at] ?? 0))
      power += one * one
    }
    const likeness = product / Math.sqrt(power)
    if (likeness > best.likeness) best = { offset, likeness }
  }
  return best.offset
}

/** Takes as many samples at a time as are wanted of what comes in pieces. */
export function inAnyPortion(pieces: AsyncGenerator<Stereo, never>) {
  let left = silence(0)
  return async (count: number): Promise<Stereo> => {
    const samples = silence(count)
    for (let filled = 0; filled < count; ) {
      if (left[0].length === 0) left = (await pieces.next()).value
      const part = left.map((side) => side.subarray(0, count - filled))
      for (const [side, heard] of samples.entries()) heard.set(part[side] ?? [], filled)
      filled += part[0]?.length ?? 0
      left = left.map((side) => side.subarray(part[0]?.length)) as Stereo
    }
    return samples
  }
}
