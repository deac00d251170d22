/** A link that brings the user back arrives within this time. */
const RETURN_GRACE_MS = 2000

/** Calls back once the user has returned from the browser and no link came along. */
export function watchWindowReturn(onReturn: () => void): () => void {
  let grace: ReturnType<typeof setTimeout> | undefined
  const startGrace = () => {
    grace ??= setTimeout(onReturn, RETURN_GRACE_MS)
  }
  addEventListener('focus', startGrace)
  return () => {
    removeEventListener('focus', startGrace)
    clearTimeout(grace)
  }
}
