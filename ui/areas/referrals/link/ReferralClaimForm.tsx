/*
 * Takes a referral code or a pasted link, gets the code out of it with parseReferralCode and
 * claims it. Text that can't be a code is turned down without a request, with the same message as
 * a code that the service refuses. After a successful claim the user's referral data is fetched
 * again.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Input } from '../../../kit/controls/Input'
import { claimReferral, myReferralQueryKey } from '../work/referrals'
import { parseReferralCode } from './parseReferralCode'

/** Where users say who has brought them. */
export function ReferralClaimForm() {
  const { t } = useTranslation()
  const queryClient = useQueryClient()
  const [input, setInput] = useState('')
  const [problem, setProblem] = useState<string | null>(null)
  const claim = useMutation({
    mutationFn: claimReferral,
    // The mutation stays pending until this promise is done, so the button remains disabled during
    // the refetch too.
    onSuccess: async (isClaimed) => {
      // A refused code is a normal answer of false and doesn't reach onError. The input is kept,
      // so that it can be corrected.
      if (!isClaimed) return setProblem(t('referralsScreen.claim.invalid'))
      setInput('')
      // This form goes away with the answer.
      await queryClient.invalidateQueries({ queryKey: myReferralQueryKey })
    },
    // For requests that failed, with the message of the failure itself.
    onError: (failure) => setProblem(failure.message),
  })
  const submit = (event: FormEvent) => {
    event.preventDefault()
    if (!input.trim() || claim.isPending) return
    const code = parseReferralCode(input)
    if (code) claim.mutate(code)
    else setProblem(t('referralsScreen.claim.invalid'))
  }
  return (
    <form className="grid gap-2" onSubmit={submit}>
      <div className="flex gap-2">
        <Input
          value={input}
          placeholder={t('referralsScreen.claim.placeholder')}
          aria-label={t('referralsScreen.claim.placeholder')}
          onChange={(event) => {
            setInput(event.currentTarget.value)
            // The message belongs to the text that was sent, so it goes with the first change.
            setProblem(null)
          }}
        />
        <Button type="submit" variant="outline" disabled={!input.trim() || claim.isPending}>
          {claim.isPending ? t('common.saving') : t('referralsScreen.claim.submit')}
        </Button>
      </div>
      {problem && (
        <p role="alert" className="text-destructive-foreground text-sm">
          {problem}
        </p>
      )}
    </form>
  )
}
