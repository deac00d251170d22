import { text } from '../../../../common/checks'
import { storedList } from '../../../kit/storedList'

/** The ids of projects whose videos wait until the user starts them again. Opening one posts nothing. */
const projects = storedList('tiktok-put-off', { entry: text })

export const isPutOff = (projectId: string): boolean => projects.of('').get().includes(projectId)

export function setPutOff(projectId: string, isOff: boolean): void {
  const list = projects.of('').get()
  const others = list.filter((id) => id !== projectId)
  if (isOff || others.length < list.length)
    projects.write('', isOff ? [...others, projectId] : others)
}
