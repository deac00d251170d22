/** Nobody speaks so many characters in a second, nor so few. */
const FASTEST = 24
const SLOWEST = 4

/** Whether a text can be all that is said in a recording of so many seconds. */
export function refTextPace(text: string, seconds: number): 'ok' | 'long' | 'short' {
  const pace = text.trim().length / seconds
  if (pace === 0 || !(seconds > 0)) return 'ok'
  return pace > FASTEST ? 'long' : pace < SLOWEST ? 'short' : 'ok'
}
