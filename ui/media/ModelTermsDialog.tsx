/*
 * Fetches a model's terms over IPC once the dialog is open, and keeps the agree button disabled
 * until the text is there. One query drives the panel: the text, a spinner while there is neither
 * text nor error, or a translated problem with a button that fetches again. Agreeing just calls
 * onAgree; closing is left to the owner, as ModelOffer does by setting its open state to false
 * before it starts the download.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { isFailure } from '../../common/errors'
import type { PublicModel } from '../../common/publicModels'
import { invokeModelsTerms } from '../client/ipcClient'
import { Button } from '../kit/controls/Button'
import { Spinner } from '../kit/controls/Spinner'
import {
  Dialog,
  DialogClose,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogNotice,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../kit/overlays/Dialog'

interface ModelTermsDialogProps {
  model: PublicModel
  open: boolean
  onOpenChange(open: boolean): void
  onAgree(): void
}

/** Shows the terms of a model; it may only be used by who agrees to them. */
export function ModelTermsDialog({ model, open, onOpenChange, onAgree }: ModelTermsDialogProps) {
  const { t } = useTranslation()
  // Nothing is fetched while the dialog is closed. The endless staleTime lets a second opening
  // reuse terms that are still cached, and without retries a failure is shown at once instead of
  // after repeated attempts behind the spinner.
  const { data, error, refetch } = useQuery({
    queryKey: ['modelTerms', model],
    queryFn: () => invokeModelsTerms(model),
    enabled: open,
    retry: false,
    staleTime: Number.POSITIVE_INFINITY,
  })
  // Stays undefined for an error of another kind, and the panel then falls back to the 'notSaved'
  // text, so a failed fetch never leaves it without a message.
  const problem = isFailure(error, 'AssetDownloadFailed') ? error.reason : undefined
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPopup className="max-w-2xl">
        <DialogHeader>
          <DialogTitle>{t('publicModel.termsTitle')}</DialogTitle>
          <DialogDescription>{t('publicModel.termsHint')}</DialogDescription>
        </DialogHeader>
        <DialogPanel>
          {data !== undefined && <p className="whitespace-pre-wrap text-sm">{data}</p>}
          {data === undefined && !error && (
            <DialogNotice>
              <Spinner />
              {t('publicModel.termsLoading')}
            </DialogNotice>
          )}
          {data === undefined && error && (
            <DialogNotice role="alert">
              {t(`publicModel.problem.${problem ?? 'notSaved'}`)}
              <Button variant="outline" onClick={() => refetch()}>
                {t('publicModel.retry')}
              </Button>
            </DialogNotice>
          )}
        </DialogPanel>
        <DialogFooter>
          <DialogClose render={<Button variant="outline" />}>{t('common.cancel')}</DialogClose>
          <Button disabled={data === undefined} onClick={onAgree}>
            {t('publicModel.agree')}
          </Button>
        </DialogFooter>
      </DialogPopup>
    </Dialog>
  )
}
