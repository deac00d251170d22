/** A number as FFmpeg's filters read it, in its shortest form. */
export const rounded = (value: number, decimals = 3) => String(Number(value.toFixed(decimals)))

/** A time as FFmpeg reads it, to the microsecond. */
export const secondsArg = (value: number) => rounded(value, 6)

export const clamp = (value: number, least: number, most: number) =>
  Math.min(most, Math.max(least, value))

export const clamp01 = (value: number) => clamp(value, 0, 1)

/** Scales a picture until it covers the frame, cuts off the rest, and makes its pixels square. */
export const coverConformVf = (width: number, height: number) =>
  [
    `scale=w='max(${width},${height}*dar)':h='max(${height},${width}/dar)'`,
    `crop=${width}:${height},setsar=1`,
  ].join()

/** Plays a sound faster or slower at the same pitch; one stage can at most double or halve it. */
export function atempoChain(speed: number, decimals = 3) {
  const stages: string[] = []
  let left = speed
  for (; left > 2 + 1e-9; left /= 2) stages.push('atempo=2.0')
  for (; left > 0 && left < 0.5 - 1e-9; left *= 2) stages.push('atempo=0.5')
  return [...stages, `atempo=${rounded(left, decimals)}`].join()
}
