export const clamp = (value: number, min: number, max: number) =>
  Math.min(Math.max(value, min), max)

export const clamp01 = (value: number) => clamp(value, 0, 1)

/**
 * With this a formula is written once, for the screen and for the video. The page reckons with numbers, for
 * the frame that it draws; the host writes down an expression, which FFmpeg evaluates for every frame.
 */
export interface Arithmetic<Value> {
  plus(...terms: (Value | number)[]): Value
  minus(value: Value | number, less: Value | number): Value
  times(...factors: (Value | number)[]): Value
  over(value: Value | number, divisor: number): Value
  power(value: Value | number, exponent: number): Value
  sin(angle: Value | number): Value
  cos(angle: Value | number): Value
  clamp(value: Value | number, min: Value | number, max: Value | number): Value
}

export const NUMBERS: Arithmetic<number> = {
  plus: (...terms) => terms.reduce((sum, term) => sum + term, 0),
  minus: (value, less) => value - less,
  times: (...factors) => factors.reduce((product, factor) => product * factor, 1),
  over: (value, divisor) => value / divisor,
  power: (value, exponent) => value ** exponent,
  sin: Math.sin,
  cos: Math.cos,
  clamp,
}
