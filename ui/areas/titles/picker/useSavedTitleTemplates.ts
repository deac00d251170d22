import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { UnreachableError } from '../../../online/serviceRequest'
import { activeTeamId, myTeamQuery } from '../../account/teams'
import { listTitleTemplates } from './savedTemplates'

const KEY = 'title-templates'

/** The designs that the active team has at the service. */
export function useSavedTitleTemplates() {
  const teams = useQuery(myTeamQuery)
  return useQuery({
    queryKey: [KEY, activeTeamId(teams.data)],
    queryFn: listTitleTemplates,
    enabled: !teams.isPending,
    staleTime: 0, // others change it too
  })
}

type Problem = `${'save' | 'load' | 'share' | 'delete'}Error`

/** Tells the user why a request failed. */
export function useRequestProblem() {
  const { t } = useTranslation()
  return (error: Error, usual: Problem) =>
    t(`titleWorkflow.saved.${error instanceof UnreachableError ? 'unreachable' : usual}`)
}

/** Changes something at the service; the lists then load again. `problem` is told above the screen. */
export function useTemplateChange<Given>(
  change: (given: Given) => Promise<void>,
  problem?: Problem,
) {
  const queryClient = useQueryClient()
  const problemOf = useRequestProblem()
  return useMutation({
    mutationFn: change,
    onError: (error) => problem && toast.error(problemOf(error, problem)),
    onSettled: () => void queryClient.invalidateQueries({ queryKey: [KEY] }),
  })
}
