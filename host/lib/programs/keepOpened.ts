/** Keeps the model that was opened last. One that could not be opened is tried again the next time. */
export function keepOpened<Model>() {
  let kept: { key: string; model: Promise<Model> } | undefined
  return (key: string, open: () => Promise<Model>) => {
    if (kept?.key === key) return kept.model
    const opened = { key, model: open() }
    opened.model.catch(() => {
      if (kept === opened) kept = undefined
    })
    kept = opened
    return opened.model
  }
}
