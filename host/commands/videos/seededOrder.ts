const START = 2_166_136_261
const PRIME = 16_777_619

const codePoint = (character: string) => character.codePointAt(0) ?? 0

/** Continues a hash with a text: 32-bit FNV-1a, over whole code points instead of bytes. */
export function fnvContinue(hash: number, text: string) {
  let continued = hash
  for (const character of text) continued = Math.imul(continued ^ codePoint(character), PRIME)
  return continued >>> 0
}

export const fnv = (text: string) => fnvContinue(START, text)

interface Hashed {
  hash: number
  key: string
}

export const byHash = (a: Hashed, b: Hashed) => a.hash - b.hash || byText(a.key, b.key)

/** By UTF-16 code units, as `sort()` does. */
const byText = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

/** An order that looks shuffled and is the same every time for the same seed and keys. */
export function stableOrderByKey<Item>(items: Item[], seed: string, keyOf: (item: Item) => string) {
  const base = fnv(`${seed}|`)
  return items
    .map((item) => {
      const key = keyOf(item)
      return { item, key, hash: fnvContinue(base, key) }
    })
    .sort(byHash)
    .map(({ item }) => item)
}

/**
 * The same keys in one order after another: by the hashes that continue a given hash. Answers with
 * the index of the key at a place.
 *
 * Few places of an order are looked at, so it is never sorted as a whole. Hashes lie evenly spread:
 * dealt out to about as many ranges as there are keys, only the few of one range need sorting.
 */
export function seededPlaces(keys: string[]) {
  const hashAll = hashEach(keys)
  const shift = Math.clz32(keys.length)
  const sizes = new Int32Array(2 ** (32 - shift))
  /** The last key of each range, and for each key the one before it in its range. */
  const lasts = new Int32Array(sizes.length)
  const previous = new Int32Array(keys.length)
  let hashes = new Uint32Array()
  let dealtFrom = -1

  function deal(from: number) {
    hashes = hashAll(from)
    dealtFrom = from
    sizes.fill(0)
    lasts.fill(-1)
    for (let index = 0; index < hashes.length; index++) {
      const range = (hashes[index] as number) >>> shift
      previous[index] = lasts[range] as number
      lasts[range] = index
      sizes[range] = (sizes[range] as number) + 1
    }
  }

  const inOrder = (a: number, b: number) =>
    (hashes[a] as number) - (hashes[b] as number) ||
    byText(keys[a] as string, keys[b] as string) ||
    a - b

  return (from: number, place: number) => {
    if (from !== dealtFrom) deal(from)
    let range = 0
    let before = 0
    while (before + (sizes[range] as number) <= place) before += sizes[range++] as number
    const competing: number[] = []
    for (let index = lasts[range] as number; index >= 0; index = previous[index] as number) {
      competing.push(index)
    }
    if (competing.length > 1) competing.sort(inOrder)
    return competing[place - before] as number
  }
}

/** Enough for Latin, Vietnamese and Cyrillic letters and the usual signs, but not for emoji. */
const MOST_LOW_BITS = 2 ** 14 - 1

/**
 * Continues one hash after another with each of the same texts, at the price of a multiplication.
 * The answer is overwritten by the next one.
 *
 * A character changes no more of a hash's low bits than it has itself; the bits above them are
 * only multiplied. So what a text makes of the low bits is worked out once for each of their states.
 */
export function hashEach(texts: string[]) {
  const points = texts.map((text) => Int32Array.from(text, codePoint))
  const factors = Int32Array.from(points, (text) =>
    text.reduce((product) => Math.imul(product, PRIME), 1),
  )
  const wide: number[] = []
  let lowBits = 0
  points.forEach((text, index) => {
    const bits = text.reduce((all, point) => all | point, 0)
    if (bits > MOST_LOW_BITS) wide.push(index)
    else lowBits |= 2 ** (32 - Math.clz32(bits)) - 1
  })

  function hashOne(from: number, index: number) {
    const text = points[index] as Int32Array
    let hash = from | 0 // twice as fast as with the unsigned number
    for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ (text[at] as number), PRIME)
    return hash
  }

  const ofStates = new Map<number, Int32Array>()
  const hashes = new Uint32Array(texts.length)
  return (from: number) => {
    const low = from & lowBits
    const high = (from ^ low) | 0
    let ofLow = ofStates.get(low)
    if (!ofLow) {
      ofLow = new Int32Array(texts.length)
      for (let index = 0; index < ofLow.length; index++) ofLow[index] = hashOne(low, index)
      ofStates.set(low, ofLow)
    }
    for (let index = 0; index < hashes.length; index++) {
      hashes[index] = (ofLow[index] as number) + Math.imul(high, factors[index] as number)
    }
    for (const index of wide) hashes[index] = hashOne(from, index)
    return hashes
  }
}
