/** Keeps a value for the next start. False when the storage is full: nothing else may fail for that. */
export function remember(key: string, value: string): boolean {
  try {
    localStorage.setItem(key, value)
    return true
  } catch {
    return false
  }
}
