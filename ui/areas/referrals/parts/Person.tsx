/*
 * Shows a name above an email address, with a dash where the name is empty.
 */
import { CutText } from '../../../kit/content/CutText'

export const Person = ({ name, email }: { name: string; email: string }) => (
  <div className="grid min-w-0 leading-5">
    <CutText className="font-medium">{name || '-'}</CutText>
    <CutText className="text-muted-foreground text-xs">{email}</CutText>
  </div>
)
