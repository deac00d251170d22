import { useIsMutating, useMutation, useQuery, useQueryClient } from '@tanstack/react-query'
import { Check, Users } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { myTeamQuery, myTeamQueryKey, switchTeam } from '../../areas/account/teams'
import { CutText } from '../../kit/content/CutText'
import { MenuGroup, MenuItem, MenuLabel, MenuSeparator } from '../../kit/overlays/Menu'

const mutationKey = ['team', 'switch']

/** The part of the account menu where a member of several teams picks the one to work for. */
export function TeamSwitcher() {
  const { t } = useTranslation()
  const queryClient = useQueryClient()
  const teams = useQuery(myTeamQuery).data?.teams ?? []
  // Counted by the cache, as the menu may be closed and opened again meanwhile.
  const isSwitching = useIsMutating({ mutationKey }) > 0
  const { mutate } = useMutation({
    mutationKey,
    mutationFn: switchTeam,
    onSuccess: async (myTeams) => {
      // One under way would bring the old team back.
      await queryClient.cancelQueries({ queryKey: myTeamQueryKey })
      queryClient.setQueryData(myTeamQueryKey, myTeams)
      toast.success(t('account.team.switched', { name: myTeams.name }))
    },
    onError: () => toast.error(t('account.team.switchFailed')),
  })
  if (teams.length < 2) return null
  return (
    <>
      <MenuGroup>
        <MenuLabel>{t('account.team.title')}</MenuLabel>
        {teams.map(({ teamId, name, role, isActive }) => (
          <MenuItem
            key={teamId}
            disabled={isSwitching}
            aria-current={isActive}
            onClick={() => {
              if (!isActive) mutate(teamId)
            }}
          >
            <Users />
            <CutText className="flex-1">{name}</CutText>
            <span className="sr-only">
              {role === 'owner' ? t('account.team.own') : t('account.team.ownerPrefix')}
            </span>
            {isActive && <Check />}
          </MenuItem>
        ))}
      </MenuGroup>
      <MenuSeparator />
    </>
  )
}
