import { makeUndoHistory } from '../../../kit/undoHistory'

/** After such a pause, what follows is a step of its own, even within a word. */
const PAUSE_MS = 500

/** What a field says, and where the caret is. */
interface Typed {
  text: string
  caret: number
}

/**
 * Steps back in what is typed into one field, a word each. Letters that are replaced while it is typed are part of
 * it: many a keyboard program writes "ò" as "o", Backspace and "ò".
 */
export function makeTypingSteps() {
  let now: Typed = { text: '', caret: 0 }
  const { canUndo, canRedo, ...steps } = makeUndoHistory(
    () => now,
    (typed) => {
      now = typed
    },
  )
  let lastChange = Number.NEGATIVE_INFINITY
  let firstLetter = 0 // where the caret was after it
  let isErasing = false
  let keepWord = () => {} // takes back the step that erasing began

  return {
    /** Called after each change, with what the field said before it. */
    note(before: string, after: Typed) {
      const { text, caret } = after
      const end = before.length - text.length + caret
      const added = caret - end
      const time = performance.now()
      const goesOn = time - lastChange < PAUSE_MS && [end, caret].includes(now.caret)
      lastChange = time
      now = { text: before, caret: end }
      if (added < 0) {
        if (!goesOn || !isErasing) keepWord = steps.recordAlone()
        if (!goesOn || added < -1) firstLetter = Number.POSITIVE_INFINITY
      } else if (!goesOn || added > 1 || /\S\s$/.test(text.slice(0, caret))) {
        steps.recordAlone()
        firstLetter = caret
      } else if (isErasing) {
        if (caret >= firstLetter) keepWord()
        else firstLetter = caret
      }
      isErasing = added < 0
      now = after
    },
    /** What the field says then, or null where nothing has been typed. */
    take(step: 'undo' | 'redo'): Typed | null {
      if (!canUndo.get() && !canRedo.get()) return null
      lastChange = Number.NEGATIVE_INFINITY
      steps[step]()
      return now
    },
  }
}
