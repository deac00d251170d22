/*
 * Holds the collaborator requests, the query options built on them and the hook for changes. The
 * requests go through `collaboratorRequest`, which checks the answer against a zod form and turns
 * refusals into errors the user can read. Query keys share the prefix in `ALL`; after a change,
 * `useCollaboratorChange` invalidates by that prefix, so the lists, the balance and the membership
 * are brought up to date together.
 */
import { queryOptions, useMutation, useQueryClient } from '@tanstack/react-query'
import { z } from 'zod'
import type { MonthKey } from '../../../../common/months'
import {
  applicationAnswer,
  type BankDetails,
  collaboratorProfile,
  commissions,
  downlineInvite,
  downlineNode,
  type NewApplication,
  payouts,
} from '../../../../common/referrals'
import { logInfo } from '../../../client/logging'
import type en from '../../../i18n/en.json'
import { i18n } from '../../../i18n/i18n'
import {
  fetchServiceJson,
  LONGEST_WAIT_MS,
  RefusedError,
  type ServiceRequest,
} from '../../../online/serviceRequest'
import { monthQuery } from './referrals'

/**
 * Thrown for a 404, so that callers can tell it from other failures by its class or name.
 */
export class NotCollaboratorError extends Error {
  override readonly name = 'NotCollaboratorError'
}

interface CollaboratorRequest extends ServiceRequest {
  /** What the user is told where the service says nothing to them. */
  failed?: keyof typeof en.collaborator.failed
}

/**
 * The fixed language header and time limit come after the caller's options and so win over them.
 * The failure text is translated when the request starts, in the language of that moment.
 */
async function collaboratorRequest<Answer>(
  path: string,
  form: z.ZodType<Answer>,
  { failed = 'load', ...request }: CollaboratorRequest = {},
): Promise<Answer> {
  const logLabel = `[collaborators] ${request.method ?? 'GET'} ${path}`
  const failureText = i18n.t(`collaborator.failed.${failed}`)
  logInfo(logLabel)
  try {
    return await fetchServiceJson(`/server/collaborators${path}`, form, {
      ...request,
      logLabel,
      failureText,
      headers: { 'Accept-Language': i18n.language },
      signal: AbortSignal.timeout(LONGEST_WAIT_MS),
    })
  } catch (failure) {
    // Failures other than a refusal go on unchanged. For a refusal, the service's words in `told`
    // come before the client's: a 400 that tells "E-mail sai." becomes an error with that message,
    // while a 404 without words gets the text for `notCollaborator`. The status is checked
    // whatever the path.
    if (!(failure instanceof RefusedError)) throw failure
    const { status, told } = failure
    if (status !== 404) throw new Error(told ?? failureText)
    throw new NotCollaboratorError(told ?? i18n.t('collaborator.failed.notCollaborator'))
  }
}

/** Null for who is no collaborator. */
export async function getMembership() {
  // `nullable` lets null through as a valid result. TanStack Query accepts null as data but not
  // undefined, so this is also what marks a guest in the cache.
  const form = z.object({ profile: collaboratorProfile.nullable() })
  return (await collaboratorRequest('/me/membership', form)).profile
}

export const getDownline = (month: MonthKey | null) =>
  collaboratorRequest(
    `/me/downline${monthQuery(month)}`,
    z.object({ nodes: z.array(downlineNode) }),
  )

export const getInvites = () =>
  collaboratorRequest('/me/invites', z.object({ invites: z.array(downlineInvite) }), {
    failed: 'invites',
  })

export const getCommissions = (month: MonthKey | null) =>
  collaboratorRequest(`/me/commissions${monthQuery(month)}`, commissions)

export const getPayouts = () => collaboratorRequest('/me/payouts', payouts)

export const getApplication = () => collaboratorRequest('/me/application', applicationAnswer)

/**
 * Accepts whatever a successful change answers, as the contents are not used; the new state comes
 * from refetching.
 */
const change = (path: string, request: CollaboratorRequest) =>
  collaboratorRequest(path, z.unknown(), request)

/** Whoever has no account yet is invited. */
export const addDownline = (body: { email: string; commissionPercent: number }) =>
  change('/me/downline', { method: 'POST', body, failed: 'add' })

/**
 * Encoding keeps an id within one path segment: "a/b" becomes "a%2Fb".
 */
export const updateDownlineCommission = (userId: string, commissionPercent: number) =>
  change(`/downline/${encodeURIComponent(userId)}`, {
    method: 'PATCH',
    body: { commissionPercent },
    failed: 'rate',
  })

export const removeDownline = (userId: string) =>
  change(`/downline/${encodeURIComponent(userId)}`, { method: 'DELETE', failed: 'remove' })

export const revokeInvite = (id: string) =>
  change(`/invites/${encodeURIComponent(id)}`, { method: 'DELETE', failed: 'revoke' })

/** Withdraws all that is available. */
export const requestPayout = (body: BankDetails) =>
  change('/me/payouts', { method: 'POST', body, failed: 'payout' })

export const submitApplication = (body: NewApplication) =>
  change('/me/application', { method: 'POST', body, failed: 'apply' })

/**
 * `invalidateQueries` matches keys by prefix, so a key that doesn't start with this would keep
 * showing old data after a change.
 */
const ALL = ['collaborators']

export const collaboratorQueryKeys = {
  me: [...ALL, 'me'],
  // All time is cached under "all", apart from the single months.
  downline: (month: MonthKey | null) => [...ALL, 'downline', month ?? 'all'],
  invites: [...ALL, 'invites'],
  commissions: (month: MonthKey | null) => [...ALL, 'commissions', month ?? 'all'],
  payouts: [...ALL, 'payouts'],
  application: [...ALL, 'application'],
}

/**
 * Answers count as fresh for a minute. Without retries a failure reaches the screen at once, where
 * TanStack Query would otherwise try again first.
 */
const usual = { staleTime: 60_000, retry: false }

export const membershipQuery = queryOptions({
  queryKey: collaboratorQueryKeys.me,
  queryFn: getMembership,
  staleTime: 300_000,
  retry: false,
})

export const downlineQuery = (month: MonthKey | null) =>
  queryOptions({
    queryKey: collaboratorQueryKeys.downline(month),
    queryFn: () => getDownline(month),
    ...usual,
  })

export const invitesQuery = queryOptions({
  queryKey: collaboratorQueryKeys.invites,
  queryFn: getInvites,
  ...usual,
})

export const commissionsQuery = (month: MonthKey | null) =>
  queryOptions({
    queryKey: collaboratorQueryKeys.commissions(month),
    queryFn: () => getCommissions(month),
    ...usual,
  })

export const payoutsQuery = queryOptions({
  queryKey: collaboratorQueryKeys.payouts,
  queryFn: getPayouts,
  ...usual,
})

/**
 * Sets no `retry`, so the query client's default applies.
 */
export const applicationQuery = queryOptions({
  queryKey: collaboratorQueryKeys.application,
  queryFn: getApplication,
  staleTime: 60_000,
})

/**
 * Changes something, and stays busy until the screen shows what has come of it. It looks there after a
 * failure too, for only the answer may have got lost.
 */
export function useCollaboratorChange<Asked>(
  request: (asked: Asked) => Promise<unknown>,
  onDone = () => {},
) {
  // The order matters: the mutation stays pending until the promise from `onSettled` resolves, and
  // that waits for the mounted queries to refetch. `onDone` therefore runs when the new data is
  // in, and not after a failure, even one where the service did carry out the change. A refetch
  // that fails does not reject by default, so it doesn't hold `onDone` back.
  const queryClient = useQueryClient()
  return useMutation({
    mutationFn: request,
    onSettled: async (_, failure) => {
      await queryClient.invalidateQueries({ queryKey: ALL })
      if (!failure) onDone()
    },
  })
}
