/** Starts something when it is first asked for; after a failure, the next one who asks tries again. */
export function onDemand<Started>(start: () => Promise<Started>) {
  let starting: Promise<Started> | undefined
  return {
    get() {
      starting ??= start().catch((error) => {
        starting = undefined
        throw error
      })
      return starting
    },
    /** What runs by now, if anything does. */
    running: async () => starting?.catch(() => undefined),
  }
}
