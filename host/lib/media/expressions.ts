import { type Arithmetic, NUMBERS } from '../../../common/arithmetic'

/** What FFmpeg evaluates for every frame; a number where it is the same for all. */
export type Expression = string | number

const isNumber = (value: Expression) => typeof value === 'number'

const textOf = (value: Expression) => (isNumber(value) ? Number(value.toPrecision(12)) : value)

type Reckon = (...values: number[]) => number

const call =
  (name: string, reckon: Reckon) =>
  (...values: Expression[]): Expression =>
    values.every(isNumber) ? reckon(...values) : `${name}(${values.map(textOf).join()})`

/** Reckons with the numbers already, so that nothing is left of what changes nothing. */
const join =
  (sign: string, reckon: Reckon) =>
  (...values: Expression[]): Expression => {
    const constant = reckon(...values.filter(isNumber))
    const changing = values.filter((value) => !isNumber(value))
    if (changing.length === 0 || (sign === '*' && constant === 0)) return constant
    const parts = constant === reckon() ? changing : [textOf(constant), ...changing]
    return `(${parts.join(sign)})`
  }

const plus = join('+', NUMBERS.plus)
const times = join('*', NUMBERS.times)

export const EXPRESSIONS: Arithmetic<Expression> = {
  plus,
  minus: (value, less) => plus(value, times(-1, less)),
  times,
  over: (value, divisor) => (isNumber(value) ? value / divisor : `(${value}/${textOf(divisor)})`),
  power: call('pow', NUMBERS.power),
  sin: call('sin', NUMBERS.sin),
  cos: call('cos', NUMBERS.cos),
  clamp: call('clip', NUMBERS.clamp),
}
