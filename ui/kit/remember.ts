import type { z } from 'zod'

/** Keeps a value for the next start. False when the storage is full: nothing else may fail for that. */
export function remember(key: string, value: string): boolean {
  try {
    localStorage.setItem(key, value)
    return true
  } catch {
    return false
  }
}

/** What was kept, which is a text or null. The form says with `catch` what stands in for what can't be used. */
export function recall<Value>(key: string, form: z.ZodType<Value>): Value {
  try {
    return form.parse(localStorage.getItem(key))
  } catch {
    return form.parse(null) // there is no storage
  }
}
