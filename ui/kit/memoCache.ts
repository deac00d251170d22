/**
 * Computes each key's value once, until it is invalidated. Readers get the identical value, so
 * that a screen can tell by identity that nothing changed.
 */
export function createMemoCache<Key, Value>(compute: (key: Key) => Value) {
  const values = new Map<Key, Value>()
  return {
    read(key: Key): Value {
      if (!values.has(key)) values.set(key, compute(key))
      return values.get(key) as Value
    },
    /** Of all keys that were read. */
    all: (): Value[] => [...values.values()],
    invalidate(key: Key): void {
      values.delete(key)
    },
  }
}
