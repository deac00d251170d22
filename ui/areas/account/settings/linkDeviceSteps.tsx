/*
 * Draws the three steps of linking another device: typing its code, allowing or denying it, and
 * the closing message. The steps hold no state of the flow. The code, the error and the busy flags
 * come in as props, and what the user does goes out through the callbacks, so the parent decides
 * which step follows. Only the text in the code field lives here, in the DOM element itself. Each
 * step moves the focus to an element of its own as it mounts.
 */
import { Check, Info, Laptop } from 'lucide-react'
import type { FormEvent, SyntheticEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { formatLinkCode, LINK_CODE_LENGTH, normalizeLinkCode } from '../../../../common/account'
import { hasOwnService } from '../../../client/ipcClient'
import { Alert } from '../../../kit/content/Alert'
import { Button } from '../../../kit/controls/Button'
import { Input } from '../../../kit/controls/Input'
import {
  DialogClose,
  DialogDescription,
  DialogFooter,
  DialogPanel,
} from '../../../kit/overlays/Dialog'

/** The keyboard goes on in each step; the one before has taken its focus away with it. */
const focusOnMount = (element: HTMLElement | null) => element?.focus()

/**
 * With null nothing is drawn, so the alert enters the page together with its text.
 */
const ErrorLine = ({ error }: { error: string | null }) =>
  error && (
    <p role="alert" className="text-destructive-foreground text-sm">
      {error}
    </p>
  )

/**
 * `code` is the normalized code without its formatting, and `onEdit` hands back the same form. The
 * length checks count on this, as a separator would be counted as a character.
 */
interface LinkCodeStepProps {
  code: string
  error: string | null
  isClaiming: boolean
  onEdit(code: string): void
  onSubmit(): void
}

/**
 * The field is uncontrolled: `defaultValue` only fills it at mount, and `edit` writes the
 * formatted text into it afterwards. A `code` that the parent changes in any other way would not
 * show up in the field.
 */
export function LinkCodeStep({ code, error, isClaiming, onEdit, onSubmit }: LinkCodeStepProps) {
  const { t } = useTranslation()
  const submit = (event: FormEvent) => {
    event.preventDefault()
    // A submit with a code of another length ends here without a word, so `onSubmit` can rely on a
    // code of full length.
    if (code.length === LINK_CODE_LENGTH) onSubmit()
  }
  // Runs on each change and once more when a composition ends. The event of that end has no
  // `isComposing`, so the formatting that was put off during the composition is done then.
  const edit = ({ currentTarget: field, nativeEvent }: SyntheticEvent<HTMLInputElement>) => {
    const newCode = normalizeLinkCode(field.value)
    // An input method, as for Vietnamese, would repeat the letters that it has not finished yet.
    if (!(nativeEvent as InputEvent).isComposing) {
      // The caret has to be read before the value is written, because writing moves it. Counting
      // only the normalized characters in front of it makes the place independent of separators.
      const upToCaret = normalizeLinkCode(field.value.slice(0, field.selectionStart ?? undefined))
      field.value = formatLinkCode(newCode)
      // Formatting the part before the caret gives its new place. If a dash follows the third
      // character, as in the placeholder, a caret behind "ABC1" lands at 5, the length of "ABC-1".
      // Without this, an edit in the middle would throw the caret to the end.
      const caret = formatLinkCode(upToCaret).length
      field.setSelectionRange(caret, caret)
    }
    // The parent is told during a composition too, so its code may then be ahead of the formatting
    // in the field.
    onEdit(newCode)
  }
  return (
    <>
      <DialogPanel
        render={<form id="link-device-code-form" onSubmit={submit} />}
        className="grid gap-4"
      >
        {hasOwnService() ? (
          <Alert variant="info" role="note">
            <Info />
            <DialogDescription>{t('settings.linkDeviceOwnAccounts')}</DialogDescription>
          </Alert>
        ) : (
          <DialogDescription>{t('settings.linkDeviceDesc')}</DialogDescription>
        )}
        <Input
          ref={focusOnMount}
          size="lg"
          aria-label={t('auth.deviceCodeLabel')}
          aria-invalid={error !== null}
          placeholder="ABC-123"
          spellCheck={false}
          readOnly={isClaiming}
          className="font-semibold text-lg uppercase tabular-nums tracking-[0.25em] [&_input]:text-center"
          defaultValue={formatLinkCode(code)}
          onChange={edit}
          onCompositionEnd={edit}
        />
        <ErrorLine error={error} />
      </DialogPanel>
      <DialogFooter>
        <Button
          type="submit"
          form="link-device-code-form"
          disabled={code.length !== LINK_CODE_LENGTH}
          loading={isClaiming}
        >
          {t('settings.linkDeviceContinue')}
        </Button>
      </DialogFooter>
    </>
  )
}

/**
 * While one answer is under way its button shows as loading and the other is disabled, so the two
 * can't both be sent. A null `deviceName` is shown as a fixed name.
 */
interface LinkConfirmStepProps {
  deviceName: string | null
  error: string | null
  isAllowing: boolean
  isDenying: boolean
  onAllow(): void
  onDeny(): void
}

export function LinkConfirmStep(props: LinkConfirmStepProps) {
  const { t } = useTranslation()
  return (
    <>
      <DialogPanel className="grid gap-4">
        {/* No button takes the focus, as the key that sent the code may still be held down. */}
        <DialogDescription ref={focusOnMount} tabIndex={-1} className="outline-none">
          {t('settings.linkDeviceConfirmDesc')}
        </DialogDescription>
        <p className="flex items-center gap-3 rounded-xl border bg-muted/72 p-4 font-medium text-sm">
          <Laptop className="size-5 shrink-0" />
          <span className="min-w-0 break-words">{props.deviceName ?? 'Quorvane Desktop'}</span>
        </p>
        <ErrorLine error={props.error} />
      </DialogPanel>
      <DialogFooter>
        <Button
          variant="outline"
          disabled={props.isAllowing}
          loading={props.isDenying}
          onClick={props.onDeny}
        >
          {t('settings.linkDeviceDeny')}
        </Button>
        <Button disabled={props.isDenying} loading={props.isAllowing} onClick={props.onAllow}>
          {t('settings.linkDeviceAllow')}
        </Button>
      </DialogFooter>
    </>
  )
}

/**
 * Here a button may take the focus, as all it does is close the dialog.
 */
export function LinkDoneStep() {
  const { t } = useTranslation()
  return (
    <>
      <DialogPanel className="flex items-center gap-4">
        <span className="flex size-10 shrink-0 items-center justify-center rounded-full bg-success/12 text-success">
          <Check className="size-5" />
        </span>
        <DialogDescription>{t('settings.linkDeviceDoneDesc')}</DialogDescription>
      </DialogPanel>
      <DialogFooter>
        <DialogClose ref={focusOnMount} render={<Button />}>
          {t('settings.linkDeviceClose')}
        </DialogClose>
      </DialogFooter>
    </>
  )
}
