/** What a process of its own can do, by name; data is copied there and back. */
// biome-ignore lint/suspicious/noExplicitAny: each job has an argument of its own
export type Jobs = Record<string, (argument: any) => unknown>

export interface JobRequest {
  id: number
  name: string
  argument: unknown
}

export interface JobAnswer {
  id: number
  result?: unknown
  /** What remains of a failure on its way. */
  error?: { name: string; message: string; reason?: string }
}

/** Answers the jobs that `makeJobProcess` hands to this process. */
export function answerJobs(jobs: Jobs) {
  const answer = async ({ id, name, argument }: JobRequest): Promise<JobAnswer> => {
    try {
      return { id, result: await jobs[name]?.(argument) }
    } catch (thrown) {
      const error: JobAnswer['error'] = thrown instanceof Error ? thrown : new Error(String(thrown))
      const { name, message, reason } = error
      return { id, error: { name, message, reason } }
    }
  }
  process.on('message', async (request: JobRequest) => process.send?.(await answer(request)))
  process.on('disconnect', () => process.exit())
}
