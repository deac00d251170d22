/*
 * Shows the referral code with buttons to copy and edit it, and puts a form in their place while
 * it is edited. The form checks the new code against the shared pattern before it sends it. The
 * referral that comes back goes straight into the query cache under myReferralQueryKey, from which
 * the screen gets the new code. useFormInPlace keeps track of whether the form is open.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query'
import { Pencil } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { REFERRAL_CODE_MAX, REFERRAL_CODE_PATTERN } from '../../../../common/referrals'
import { Button } from '../../../kit/controls/Button'
import { CopyButton } from '../../../kit/controls/CopyButton'
import { Input } from '../../../kit/controls/Input'
import { useFormInPlace } from '../parts/useFormInPlace'
import { myReferralQueryKey, setMyReferralCode } from '../work/referrals'

export function ReferralCodeEditor({ code }: { code: string }) {
  const { t } = useTranslation()
  const { isOpen, close, opener } = useFormInPlace()
  // The form is mounted anew each time it opens, so it starts with the current code, and neither a
  // cancelled edit nor an old message comes back.
  if (isOpen) return <CodeForm code={code} onClose={close} />
  return (
    <div className="flex flex-wrap items-center gap-1 text-sm">
      <span className="me-2 text-muted-foreground">
        {t('account.referral.codeLabel')}:{' '}
        <span className="select-text font-medium text-foreground">{code || '-'}</span>
      </span>
      <CopyButton variant="ghost" text={code} name={t('account.referral.codeLabel')} />
      <Button variant="ghost" size="sm" {...opener}>
        <Pencil />
        {t('account.referral.codeEdit')}
      </Button>
    </div>
  )
}

function CodeForm({ code, onClose }: { code: string; onClose(): void }) {
  const { t } = useTranslation()
  const queryClient = useQueryClient()
  const [edited, setEdited] = useState(code)
  const [problem, setProblem] = useState<string | null>(null)
  const save = useMutation({
    mutationFn: setMyReferralCode,
    onSuccess: (result) => {
      // A code that is taken comes back as a result with ok false, not as an error. The form stays
      // open for another try.
      if (!result.ok) return setProblem(t('account.referral.codeTaken'))
      // The answer already holds the new referral, so no refetch is needed. It is stored before
      // the form closes, so that the old code doesn't show again.
      queryClient.setQueryData(myReferralQueryKey, result.referral)
      onClose()
    },
    onError: (failure) => setProblem(failure.message),
  })
  const submit = (event: FormEvent) => {
    event.preventDefault()
    if (save.isPending) return
    const wanted = edited.trim()
    // Compared after trimming and before the pattern: "ten-ban " for the code "ten-ban" just
    // closes the form, and so does an empty code that was left empty. Neither sends a request.
    if (wanted === code) onClose()
    else if (REFERRAL_CODE_PATTERN.test(wanted)) save.mutate(wanted)
    else setProblem(t('account.referral.codeFormat'))
  }
  // Hint and problem share one paragraph, which is an alert only while there is a problem.
  return (
    <form className="grid gap-1.5" onSubmit={submit}>
      <div className="flex max-w-md items-center gap-2">
        <Input
          autoFocus
          value={edited}
          maxLength={REFERRAL_CODE_MAX}
          placeholder={t('account.referral.codePlaceholder')}
          aria-label={t('account.referral.codeLabel')}
          onChange={(event) => {
            // Changed while typing, so that users see what will be saved: "Ten-Ban" stands in the
            // field as "ten-ban".
            setEdited(event.currentTarget.value.toLowerCase())
            setProblem(null)
          }}
        />
        <Button type="submit" variant="outline" size="sm" loading={save.isPending}>
          {t('account.referral.codeSave')}
        </Button>
        <Button variant="ghost" size="sm" disabled={save.isPending} onClick={onClose}>
          {t('account.referral.codeCancel')}
        </Button>
      </div>
      <p
        role={problem ? 'alert' : undefined}
        className={`text-sm ${problem ? 'text-destructive-foreground' : 'text-muted-foreground'}`}
      >
        {problem ?? t('account.referral.codeHint')}
      </p>
    </form>
  )
}
