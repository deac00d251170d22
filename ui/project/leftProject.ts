/** For the next load of this page: the project whose work goes on while the user is elsewhere. */
const KEY = 'quorvane:left-project'

export const noteLeftProject = (projectId: string): void => sessionStorage.setItem(KEY, projectId)

export const forgetLeftProject = (): void => sessionStorage.removeItem(KEY)

/** Null also where the address names a project, for the page of that one opens it. */
export function findLeftProject(): { projectId: string } | null {
  const projectId = sessionStorage.getItem(KEY)
  return projectId === null || location.pathname.startsWith('/projects/') ? null : { projectId }
}
