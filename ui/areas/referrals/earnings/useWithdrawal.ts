/*
 * Sends a withdrawal and, if the request fails, looks in a newly fetched list of payouts for a
 * sign that it went through before it reports the failure.
 */
import { useQueryClient } from '@tanstack/react-query'
import type { BankDetails } from '../../../../common/referrals'
import { payoutsQuery, requestPayout, useCollaboratorChange } from '../work/collaborators'

/** Withdraws all that is available. */
export function useWithdrawal(onDone: () => void) {
  const queryClient = useQueryClient()
  return useCollaboratorChange(async (bank: BankDetails) => {
    // Read before the request, because the check below needs to tell a new payout from those that
    // were there already.
    const known = queryClient.getQueryData(payoutsQuery.queryKey)?.payouts ?? []
    try {
      await requestPayout(bank)
    } catch (failure) {
      // The request may have arrived, and only its answer got lost.
      const { payouts } = await queryClient.fetchQuery({ ...payoutsQuery, staleTime: 0 })
      // Counts as arrived if a payout to the same account has an id that wasn't known before.
      const hasArrived = payouts.some(
        ({ id, bankAccount }) =>
          bankAccount === bank.bankAccount && known.every((earlier) => earlier.id !== id),
      )
      // Without this line a failed request would pass for a success; with a match the change ends
      // normally.
      if (!hasArrived) throw failure
    }
  }, onDone)
}
