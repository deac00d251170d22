/*
 * Draws one member of the downline as a table row, with a second row under it for an error. The
 * rate cell switches between plain text and an editor. Changing the rate and removing the member
 * are two separate changes, each with its own pending state and error. The buttons for both appear
 * only for active members, and give way while the rate is being edited.
 */
import { Pencil } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { TableCell, TableRow } from '../../../kit/content/Table'
import { Badge } from '../../../kit/controls/Badge'
import { IconAction } from '../../../kit/controls/IconAction'
import { formatCount, formatRate, formatVnd } from '../../../kit/format'
import { formatDate } from '../../../kit/formatDate'
import { Person } from '../parts/Person'
import {
  removeDownline,
  updateDownlineCommission,
  useCollaboratorChange,
} from '../work/collaborators'
import { DownlineRateEditor } from './DownlineRateEditor'
import { clampPercent, type DownlineMember } from './downline'
import { RemoveButton } from './RemoveButton'

export function DownlineRow({ node, depth, parentPercent }: DownlineMember) {
  const { t } = useTranslation()
  const { userId, name, email, level, status, commissionPercent, stats, joinedAt } = node
  // Tells the member apart in button labels and in the question before removal; the name steps in
  // when the email is empty.
  const member = email || name
  const [isEditing, setEditing] = useState(false)
  // Clamped here too, whatever the editor hands over, so the rate sent lies between 0 and the one
  // directly above: 25 under a parent with 20 goes out as 20. The second function closes the
  // editor.
  const rate = useCollaboratorChange(
    (percent: number) => updateDownlineCommission(userId, clampPercent(percent, parentPercent)),
    () => setEditing(false),
  )
  const removal = useCollaboratorChange(removeDownline)
  // One place serves both changes. A failed removal is hidden during editing, and a failed rate
  // change once the editor is closed.
  const problem = (isEditing ? rate : removal).error?.message
  // 10px directly below the user and 14px more for each step down, so depth 2 gives 38px. The
  // error row shares it, which lines the message up with its member.
  const indent = { paddingInlineStart: `${10 + depth * 14}px` }
  return (
    <>
      <TableRow>
        <TableCell style={indent} className="w-full min-w-40 max-w-0">
          <div className="flex items-center gap-2">
            <Badge variant="outline">F{level}</Badge>
            <Person name={name} email={email} />
            {status !== 'active' && (
              <span className="text-muted-foreground text-xs">
                {t(`collaborator.downline.status.${status}`)}
              </span>
            )}
          </div>
        </TableCell>
        <TableCell className="tabular-nums">
          {isEditing ? (
            <DownlineRateEditor
              member={member}
              percent={commissionPercent}
              max={parentPercent}
              saving={rate.isPending}
              onSave={rate.mutate}
              onCancel={() => setEditing(false)}
            />
          ) : (
            `${formatRate(commissionPercent)}%`
          )}
        </TableCell>
        <TableCell className="tabular-nums">{formatCount(stats.orders)}</TableCell>
        <TableCell className="tabular-nums">{formatVnd(stats.revenueVnd)}</TableCell>
        <TableCell className="font-medium tabular-nums">{formatVnd(stats.commissionVnd)}</TableCell>
        <TableCell className="text-muted-foreground">{formatDate(joinedAt)}</TableCell>
        <TableCell className="text-end">
          {status === 'active' && !isEditing && (
            <>
              <IconAction
                size="icon-sm"
                label={t('collaborator.downline.editRate')}
                name={member}
                onClick={() => {
                  // Without this, the error of an earlier attempt would show again as soon as the
                  // editor opens.
                  rate.reset()
                  setEditing(true)
                }}
              >
                <Pencil />
              </IconAction>
              <RemoveButton
                member={member}
                isBusy={removal.isPending}
                onRemove={() => removal.mutate(userId)}
              />
            </>
          )}
        </TableCell>
      </TableRow>
      {problem && (
        <TableRow>
          <TableCell
            colSpan={7}
            role="alert"
            style={indent}
            className="whitespace-normal text-destructive-foreground"
          >
            {problem}
          </TableCell>
        </TableRow>
      )}
    </>
  )
}
