// Writes networks as ONNX files.

// Types of values, by their numbers in ONNX.
export const FLOAT = 1
export const INT32 = 6
export const INT64 = 7

/**
 * A network is written as an expression: each value knows the operation that gives it and what that
 * starts from. There a number stands for a constant, a list of whole numbers for places or sizes.
 * @typedef {{ operation: string, from: Operand[], attributes: Attributes }} Result
 * @typedef {{ type: number, shape: Shape, data?: Buffer }} Tensor an input, or a constant with data
 * @typedef {Result | Tensor} Value
 * @typedef {Value | number | number[]} Operand
 * @typedef {Record<string, number | number[]>} Attributes
 * @typedef {(number | string)[]} Shape a text names a size that varies
 */

/**
 * @param {string} operation one of https://onnx.ai/onnx/operators
 * @param {Operand[]} from
 * @param {Attributes} [attributes]
 * @returns {Result}
 */
export function apply(operation, from, attributes = {}) {
  return { operation, from, attributes }
}

/** @returns {Tensor} */
export function input(/** @type {number} */ type, /** @type {Shape} */ shape) {
  return { type, shape }
}

/** @returns {Tensor} */
export function floats(/** @type {Shape} */ shape, /** @type {number[]} */ values) {
  return { type: FLOAT, shape, data: Buffer.from(Float32Array.from(values).buffer) }
}

/** @returns {Tensor} */
function wholeNumbers(/** @type {number[]} */ values) {
  const data = Buffer.from(BigInt64Array.from(values, BigInt).buffer)
  return { type: INT64, shape: [values.length], data }
}

/**
 * The part of a value from `start` up to `end`, along one axis.
 * @param {Value} value
 * @param {number} axis
 * @param {number} start
 * @param {number} end
 */
export function slice(value, axis, start, end) {
  return apply('Slice', [value, [start], [end], [axis]])
}

/**
 * A network as an ONNX file.
 * @param {Record<string, Tensor>} inputs
 * @param {Record<string, [value: Value, shape: Shape, type?: number]>} outputs
 * @param {Record<string, string | number>} [metadata]
 */
export function model(inputs, outputs, metadata = {}) {
  /** @type {Map<Operand, string>} */
  const names = new Map(Object.entries(inputs).map(([name, value]) => [value, name]))
  /** @type {Buffer[]} */
  const nodes = []
  /** @type {Buffer[]} */
  const constants = []

  /** Adds what a value needs to the file, then the value itself. @returns {string} */
  function nameOf(/** @type {Operand} */ value) {
    const known = names.get(value)
    if (known) return known
    const from = typeof value === 'object' && 'from' in value ? value.from.map(nameOf) : []
    const name = `v${names.size}`
    names.set(value, name)
    if (typeof value === 'object' && 'operation' in value) {
      nodes.push(node(value.operation, from, name, value.attributes))
    } else {
      constants.push(constant(name, value))
    }
    return name
  }

  for (const [name, [value]] of Object.entries(outputs)) {
    nodes.push(node('Identity', [nameOf(value)], name))
  }
  const graph = message({
    1: nodes,
    2: 'graph',
    5: constants,
    11: Object.entries(inputs).map(([name, { type, shape }]) => port(name, type, shape)),
    12: Object.entries(outputs).map(([name, [, shape, type = FLOAT]]) => port(name, type, shape)),
  })
  return message({
    1: 7, // the version of the file format
    7: graph,
    8: message({ 2: 13 }), // the version of the operations
    14: Object.entries(metadata).map(([key, value]) => message({ 1: key, 2: String(value) })),
  })
}

/**
 * One step of a network.
 * @param {string} operation
 * @param {string[]} from
 * @param {string} name
 * @param {Attributes} [attributes]
 */
function node(operation, from, name, attributes = {}) {
  const settings = Object.entries(attributes).map(([key, value]) =>
    message(Array.isArray(value) ? { 1: key, 8: value, 20: 7 } : { 1: key, 3: value, 20: 2 }),
  )
  return message({ 1: from, 2: name, 4: operation, 5: settings })
}

function constant(/** @type {string} */ name, /** @type {Tensor | number | number[]} */ value) {
  if (typeof value === 'number') return constant(name, floats([], [value]))
  if (Array.isArray(value)) return constant(name, wholeNumbers(value))
  if (!value.data) throw new Error('A network uses an input that is not in its list.')
  return message({ 1: value.shape, 2: value.type, 8: name, 9: value.data })
}

/** The name, type and shape of an input or output. */
function port(/** @type {string} */ name, /** @type {number} */ type, /** @type {Shape} */ shape) {
  const sizes = shape.map((size) => message(typeof size === 'number' ? { 1: size } : { 2: size }))
  return message({ 1: name, 2: message({ 1: message({ 1: type, 2: message({ 1: sizes }) }) }) })
}

/**
 * A message of the format that ONNX files are written in, protobuf. The keys are the numbers that
 * https://github.com/onnx/onnx/blob/main/onnx/onnx.proto gives to the fields.
 * @typedef {number | string | Buffer} Field
 * @returns {Buffer}
 */
function message(/** @type {Record<number, Field | Field[]>} */ fields) {
  const parts = Object.entries(fields).flatMap(([key, values]) =>
    [values].flat().flatMap((value) => {
      if (typeof value === 'number') return [varint(Number(key) * 8), varint(value)]
      const bytes = Buffer.from(value)
      return [varint(Number(key) * 8 + 2), varint(bytes.length), bytes]
    }),
  )
  return Buffer.concat(parts)
}

/** @returns {Buffer} */
function varint(/** @type {number} */ value) {
  if (value < 128) return Buffer.of(value)
  return Buffer.concat([Buffer.of((value % 128) + 128), varint(Math.floor(value / 128))])
}
