/*
 * Shows a button with the amount, and in its place a form for the bank details once it is pressed.
 * What is typed goes up through onBankChange and comes back as bank, so the caller owns it. Each
 * render checks it against the bankDetails schema, and only a result that passes goes to
 * useWithdrawal, which gets the form's close function for when it is done. The amount is only
 * shown: what is sent are the bank details.
 */
import { Coins } from 'lucide-react'
import type { FormEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { type BankDetails, bankDetails } from '../../../../common/referrals'
import { Button } from '../../../kit/controls/Button'
import { Input, type InputProps } from '../../../kit/controls/Input'
import { formatVnd } from '../../../kit/format'
import { useFormInPlace } from '../parts/useFormInPlace'
import { useWithdrawal } from './useWithdrawal'

interface PayoutRequestProps {
  /** More than nothing. */
  availableVnd: number
  /** As far as it is typed. */
  bank: BankDetails
  onBankChange(bank: BankDetails): void
}

/** Takes all that is available to the user's bank account. */
export function PayoutRequest({ availableVnd, bank, onBankChange }: PayoutRequestProps) {
  const { t } = useTranslation()
  const { isOpen, close, opener } = useFormInPlace()
  const withdrawal = useWithdrawal(close)
  const amount = formatVnd(availableVnd)
  if (!isOpen) {
    return (
      <Button
        variant="outline"
        size="sm"
        {...opener}
        onClick={() => {
          // The hook outlives the form, so the error of an attempt that was then cancelled would
          // still be there when the form opens again.
          withdrawal.reset()
          opener.onClick()
        }}
      >
        <Coins />
        {t('collaborator.commissions.requestPayout', { amount })}
      </Button>
    )
  }

  // Undefined as long as the schema turns the details down, which also keeps the submit button
  // disabled. What is sent is the parsed result and not the raw input.
  const { data: complete } = bankDetails.safeParse(bank)
  const submit = (event: FormEvent) => {
    event.preventDefault()
    // The same conditions as on the button, so that a submission that comes another way can't send
    // incomplete details or start a second withdrawal during the first.
    if (complete && !withdrawal.isPending) withdrawal.mutate(complete)
  }
  // Each change hands up a whole new object with the other fields copied from bank. The name picks
  // the value as well as the translated label, so the keys of BankDetails need texts of the same
  // name.
  const field = (name: keyof BankDetails, more: InputProps) => (
    <Input
      value={bank[name]}
      placeholder={t(`collaborator.commissions.${name}`)}
      aria-label={t(`collaborator.commissions.${name}`)}
      onChange={(event) => onBankChange({ ...bank, [name]: event.currentTarget.value })}
      {...more}
    />
  )
  return (
    <form className="grid w-full gap-3 border-t pt-3" onSubmit={submit}>
      <p className="font-medium text-sm">{t('collaborator.commissions.payoutTitle', { amount })}</p>
      <div className="grid gap-3 sm:grid-cols-3">
        {field('bankName', { maxLength: 255, autoFocus: true })}
        {field('bankAccount', { maxLength: 40, inputMode: 'numeric' })}
        {field('bankHolder', { maxLength: 255 })}
      </div>
      {withdrawal.error && (
        <p role="alert" className="text-destructive-foreground text-sm">
          {withdrawal.error.message}
        </p>
      )}
      <div className="flex gap-2">
        <Button
          type="submit"
          variant="outline"
          size="sm"
          disabled={!complete || withdrawal.isPending}
        >
          {t(withdrawal.isPending ? 'common.saving' : 'collaborator.commissions.confirmPayout')}
        </Button>
        <Button variant="ghost" size="sm" disabled={withdrawal.isPending} onClick={close}>
          {t('common.cancel')}
        </Button>
      </div>
    </form>
  )
}
