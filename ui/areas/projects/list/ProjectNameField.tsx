/*
 * Draws an input for a project's name with the problem of that name below it. The value and the
 * problem both come from the caller, and no state is kept here. Focusing the field selects the
 * whole name, so that typing replaces it.
 */
import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Input } from '../../../kit/controls/Input'
import { Label } from '../../../kit/controls/Label'
import { NAME_PROBLEM_KEYS, type NameProblem } from './projectName'

interface ProjectNameFieldProps {
  name: string
  problem: NameProblem | null
  onNameChange(name: string): void
}

export function ProjectNameField({ name, problem, onNameChange }: ProjectNameFieldProps) {
  const { t } = useTranslation()
  // Ties the label to the input and, with "-problem" added, the input to its hint; useId keeps two
  // fields on one page apart.
  const id = useId()
  return (
    <div className="grid gap-2">
      <Label htmlFor={id}>{t('projects.projectName')}</Label>
      <Input
        id={id}
        value={name}
        placeholder={t('projects.projectName')}
        aria-invalid={problem !== null}
        aria-describedby={problem ? `${id}-problem` : undefined}
        className="[--invalid-ring:color-mix(in_srgb,var(--warning)_16%,transparent)] [--invalid:var(--warning)]"
        onFocus={(event) => event.currentTarget.select()}
        onChange={(event) => onNameChange(event.currentTarget.value)}
      />
      {problem && <Hint id={`${id}-problem`}>{t(NAME_PROBLEM_KEYS[problem])}</Hint>}
    </div>
  )
}

/** Says what is still missing. */
export const Hint = ({ id, children }: { id?: string; children: ReactNode }) => (
  <p id={id} className="text-sm text-warning-foreground">
    {children}
  </p>
)
