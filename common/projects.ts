/** One project, the same record in the registry and in the project's own `project.json`. */
export interface ProjectMeta {
  id: string
  name: string
  /** Milliseconds since the epoch, as is `updatedAt`. */
  createdAt: number
  updatedAt: number
  /** The project folder; absent for the "default" project, which lives in the per-user data folder. */
  dir?: string
}
