/** The host's failures, as they cross to the page. */
export const failure = (name: string, reason?: string): Error =>
  Object.assign(new Error(name), { name, reason })

/** Work of the host that the user may cancel. After so many pieces of it nothing more is heard. */
export function fakeTasks(silentAfter: () => number) {
  const waiting = new Map<string, (error: Error) => void>()
  let begun = 0
  return {
    async inTask<Result>(taskId: string, work: () => Result): Promise<Result> {
      await new Promise<void>((resolve, reject) => {
        waiting.set(taskId, reject)
        if (begun++ < silentAfter()) setTimeout(resolve)
      })
      return work()
    },
    cancel(taskId: string) {
      waiting.get(taskId)?.(failure('CancelledError'))
      return true
    },
    reset() {
      begun = 0
    },
  }
}
