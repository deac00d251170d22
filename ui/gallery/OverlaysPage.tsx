/*
 * Shows what opens above a page: dialogs, confirmations, toasts, menus, selects, popovers and
 * tooltips, and scroll areas along with them. OverlaysPage arranges the samples, and the ones that
 * need state are components of their own. Most overlays open from their own trigger; the
 * confirmations have none and are opened through a boolean in state. Nothing is created or
 * deleted: the action buttons in the dialogs have no handlers here.
 */
import { Copy, FolderOpen, MoreHorizontal, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { ScrollArea } from '../kit/content/ScrollArea'
import { Button } from '../kit/controls/Button'
import { IconAction } from '../kit/controls/IconAction'
import { Input } from '../kit/controls/Input'
import { Confirmation } from '../kit/overlays/Confirmation'
import {
  Dialog,
  DialogClose,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
  DialogTrigger,
} from '../kit/overlays/Dialog'
import {
  Menu,
  MenuCheckboxItem,
  MenuGroup,
  MenuItem,
  MenuLabel,
  MenuPopup,
  MenuRadioGroup,
  MenuRadioItem,
  MenuSeparator,
  MenuTrigger,
} from '../kit/overlays/Menu'
import { Popover, PopoverPopup, PopoverTrigger } from '../kit/overlays/Popover'
import { Select, SelectItem, SelectPopup, SelectTrigger, SelectValue } from '../kit/overlays/Select'
import { Tooltip, TooltipPopup, TooltipProvider, TooltipTrigger } from '../kit/overlays/Tooltip'
import { Sample, Samples } from './Sample'
import { LONG_NAME } from './sampleData'

/**
 * The samples without state are written out in place. The tooltips share a provider with a delay
 * of 0, so they appear at once. One of the icon actions is disabled, to show whether its label can
 * still be reached.
 */
export function OverlaysPage() {
  const { t } = useTranslation()
  // The scroll areas at the end cross a fixed height with a maximum height, each with 20 rows and
  // with 3. By Tailwind's default scale, 3 rows of 28 pixels and 24 of padding make 108, below the
  // 176 of h-44: the fixed box keeps empty space and the other shrinks to its rows. Twenty rows
  // make 584, so both scroll.
  return (
    <Samples title="Overlays">
      <Sample title="Dialog, AlertDialog, toast">
        <Dialogs />
        <ToastButton />
        <Button variant="outline" onClick={() => toast.error(t('account.team.switchFailed'))}>
          {t('account.team.title')}
        </Button>
      </Sample>
      <Sample title="Menu">
        <Menus />
      </Sample>
      <Sample title="Select">
        <Selects />
        <LongSelect />
      </Sample>
      <Sample title="Popover, Tooltip">
        <Popover>
          <PopoverTrigger render={<Button variant="outline" />}>
            {t('refactor.tolerance.normal')}
          </PopoverTrigger>
          <PopoverPopup className="w-72 text-sm" aria-label={t('refactor.tolerance.normal')}>
            {t('refactor.tolerance.hint')}
          </PopoverPopup>
        </Popover>
        <TooltipProvider delay={0}>
          <Tooltip>
            <TooltipTrigger render={<Button variant="outline" />}>
              {t('workflowReset.button')}
            </TooltipTrigger>
            <TooltipPopup>{t('workflowReset.busy')}</TooltipPopup>
          </Tooltip>
          <IconAction label={t('explorer.reveal')}>
            <FolderOpen />
          </IconAction>
          <IconAction label={t('projects.delete')} disabled>
            <Trash2 />
          </IconAction>
        </TooltipProvider>
      </Sample>
      <Sample title="ScrollArea, of a height and up to one">
        {['h-44', 'max-h-44'].flatMap((height) =>
          [20, 3].map((scenes) => (
            <div key={height + scenes} className="w-56">
              <ScrollArea className={`${height} rounded-lg border`} scrollFade scrollbarGutter>
                <ol className="p-3 text-sm leading-7">
                  {Array.from({ length: scenes }, (_, index) => (
                    <li key={String(index)}>
                      {t('sceneDetector.sceneLabel', { index: index + 1 })}
                    </li>
                  ))}
                </ol>
              </ScrollArea>
            </div>
          )),
        )}
      </Sample>
    </Samples>
  )
}

/**
 * Used on the page and again inside a dialog, so a toast can be seen both over a plain page and
 * over an open dialog.
 */
function ToastButton() {
  const { t } = useTranslation()
  const action = {
    label: t('output.openFolder'),
    // Pressing the action in the toast raises a second one, which shows how toasts stack.
    onClick: () => toast.info(t('workflowReset.busy')),
  }
  return (
    <Button
      variant="outline"
      onClick={() =>
        toast.success(t('account.copied'), { description: t('projects.subtitle'), action })
      }
    >
      {t('account.copy')}
    </Button>
  )
}

/**
 * Four cases: a long dialog with a question inside it, a small dialog without a close button, a
 * question with its own button, and a question with long texts. The repeated paragraphs in the
 * first make its panel tall while header and footer stay around it. In the second, the "later"
 * button is a DialogClose, and the connect button stays in its loading state.
 */
function Dialogs() {
  const { t } = useTranslation()
  // Opens the question that belongs to the first dialog. The button for it sits in the dialog's
  // panel, while the question itself is rendered beside the footer, still inside DialogPopup, so
  // this state links the two.
  const [asking, setAsking] = useState(false)
  return (
    <>
      <Dialog>
        <DialogTrigger render={<Button />}>{t('projects.createNew')}</DialogTrigger>
        <DialogPopup>
          <DialogHeader>
            <DialogTitle>{t('projects.createNew')}</DialogTitle>
            <DialogDescription>{t('projects.subtitle')}</DialogDescription>
          </DialogHeader>
          <DialogPanel className="grid gap-3 text-sm">
            <Input aria-label={t('projects.projectName')} placeholder={t('projects.projectName')} />
            {Array.from({ length: 6 }, (_, index) => (
              <p key={String(index)}>{t('projects.driveSetup.body')}</p>
            ))}
            <Button variant="destructive-outline" onClick={() => setAsking(true)}>
              {t('projects.deletePermanently')}
            </Button>
            <ToastButton />
          </DialogPanel>
          <DialogFooter>
            <DialogClose render={<Button variant="outline" />}>{t('projects.cancel')}</DialogClose>
            <Button>{t('projects.create')}</Button>
          </DialogFooter>
          <DeleteQuestion open={asking} onOpenChange={setAsking} />
        </DialogPopup>
      </Dialog>
      <Dialog>
        <DialogTrigger render={<Button variant="outline" />}>
          {t('projects.driveSetup.title')}
        </DialogTrigger>
        <DialogPopup showCloseButton={false} bottomStickOnMobile={false}>
          <DialogHeader>
            <DialogTitle>{t('projects.driveSetup.title')}</DialogTitle>
            <DialogDescription>{t('projects.driveSetup.desc')}</DialogDescription>
          </DialogHeader>
          <DialogFooter variant="bare">
            <DialogClose render={<Button variant="ghost" />}>
              {t('projects.driveSetup.later')}
            </DialogClose>
            <Button loading>{t('projects.driveSetup.connect')}</Button>
          </DialogFooter>
        </DialogPopup>
      </Dialog>
      <DeleteQuestion>{t('projects.delete')}</DeleteQuestion>
      <LongQuestion />
    </>
  )
}

/**
 * Either the parent holds the open state, by giving open and onOpenChange together, or the
 * component does, by being given children as the text of its button. With open alone, a request to
 * close would go to the inner state, which is not read then, and the question would stay open.
 */
interface DeleteQuestionProps {
  open?: boolean
  onOpenChange?(open: boolean): void
  children?: string
}

/**
 * One confirmation for both ways of use. The dialog above passes the state and no children, so no
 * button is drawn; the one on the page passes just a text and relies on ownOpen.
 */
function DeleteQuestion({ open, onOpenChange, children }: DeleteQuestionProps) {
  const { t } = useTranslation()
  // Counts only while open is undefined. The fallback uses ?? and not ||, because false is a valid
  // answer from the parent: false ?? true stays false, whereas || would let the inner state open a
  // question that the parent holds closed.
  const [ownOpen, setOwnOpen] = useState(false)
  return (
    <>
      {children && (
        <Button variant="destructive-outline" onClick={() => setOwnOpen(true)}>
          {children}
        </Button>
      )}
      <Confirmation
        open={open ?? ownOpen}
        onOpenChange={onOpenChange ?? setOwnOpen}
        title={t('output.deleteConfirmTitle')}
        description={t('output.deleteConfirmMessage')}
        cancel={t('projects.cancel')}
      >
        <Button variant="destructive">{t('output.delete')}</Button>
      </Confirmation>
    </>
  )
}

/**
 * The wide case of a confirmation: a long name in the description, a long text on the cancel
 * button and two actions instead of one, so that wrapping in the footer can be seen.
 */
function LongQuestion() {
  const { t } = useTranslation()
  // Confirmation gets no trigger, so the button sets this to true and onOpenChange brings it back
  // to false.
  const [open, setOpen] = useState(false)
  return (
    <>
      <Button variant="outline" onClick={() => setOpen(true)}>
        {t('projects.removeFromList')}
      </Button>
      <Confirmation
        open={open}
        onOpenChange={setOpen}
        title={t('projects.delete')}
        description={t('projects.deleteConfirmMessage', { name: LONG_NAME })}
        cancel={t('processing.keepPoolDesc')}
      >
        <Button variant="destructive-outline">{t('projects.deletePermanently')}</Button>
        <Button>{t('projects.removeFromList')}</Button>
      </Confirmation>
    </>
  )
}

/**
 * The first menu has plain items: with an icon, disabled, inset and destructive. The inset one has
 * no icon of its own. The second menu holds items that keep a choice. Its checkbox items are
 * uncontrolled and start from defaultChecked, two on and one off.
 */
function Menus() {
  const { t } = useTranslation()
  // Holds the value of the radio group, so it has to match one of the item values, "name" or
  // "updated"; anything else would leave no item chosen. The text of the trigger is fixed and does
  // not follow it.
  const [sort, setSort] = useState('name')
  return (
    <>
      <Menu>
        <MenuTrigger
          render={<Button variant="outline" size="icon" aria-label={t('explorer.actions')} />}
        >
          <MoreHorizontal />
        </MenuTrigger>
        <MenuPopup align="start">
          <MenuItem>
            <FolderOpen />
            {t('explorer.reveal')}
          </MenuItem>
          <MenuItem disabled>
            <Copy />
            {t('account.copy')}
          </MenuItem>
          <MenuItem inset>{t('projects.rename')}</MenuItem>
          <MenuSeparator />
          <MenuItem variant="destructive">
            <Trash2 />
            {t('projects.delete')}
          </MenuItem>
        </MenuPopup>
      </Menu>
      <Menu>
        <MenuTrigger render={<Button variant="outline" />}>{t('projects.sortName')}</MenuTrigger>
        <MenuPopup align="start" className="w-64">
          <MenuGroup>
            <MenuLabel>{t('nav.projects')}</MenuLabel>
            <MenuRadioGroup value={sort} onValueChange={setSort}>
              <MenuRadioItem value="name">{t('projects.sortName')}</MenuRadioItem>
              <MenuRadioItem value="updated">{t('projects.sortUpdated')}</MenuRadioItem>
            </MenuRadioGroup>
          </MenuGroup>
          <MenuSeparator />
          <MenuCheckboxItem defaultChecked>{t('import.keepAudio')}</MenuCheckboxItem>
          <MenuCheckboxItem variant="switch" defaultChecked>
            {t('settings.driveAutoBackup')}
          </MenuCheckboxItem>
          <MenuCheckboxItem variant="switch">{t('settings.themeDark')}</MenuCheckboxItem>
        </MenuPopup>
      </Menu>
    </>
  )
}

/**
 * A list too long for most screens, with the chosen entry in the middle: 30 of 60. Opening it
 * shows how the popup places and scrolls to the selected item.
 */
function LongSelect() {
  const { t } = useTranslation()
  // Used twice: as the child of SelectValue, which calls it with the current value to fill the
  // trigger, and directly for the items. The values are numbers from 1, index + 1, so the item at
  // index 29 is the default and the trigger reads the same as its row.
  const label = (scene: number) => t('sceneDetector.sceneLabel', { index: scene })
  return (
    <Select defaultValue={30}>
      <SelectTrigger className="w-44" aria-label={t('sceneDetector.pickVideo')}>
        <SelectValue>{label}</SelectValue>
      </SelectTrigger>
      <SelectPopup>
        {Array.from({ length: 60 }, (_, index) => (
          <SelectItem key={String(index)} value={index + 1}>
            {label(index + 1)}
          </SelectItem>
        ))}
      </SelectPopup>
    </Select>
  )
}

/**
 * Five selects over the same options, one for each state of the trigger: small, default, large,
 * invalid and disabled.
 */
function Selects() {
  const { t } = useTranslation()
  // The names are the last part of the translation keys, so as const lets the type of the built
  // key stay exact. Their order is the order of the rows.
  const options = ['veryLow', 'low', 'moderate', 'high', 'veryHigh'] as const
  // Null means that nothing is chosen yet, and the trigger then shows the general label in place
  // of an option.
  const label = (value: (typeof options)[number] | null) =>
    value ? t(`voice.design.pitch.options.${value}`) : t('voice.design.pitch.label')
  // Each state is spread onto SelectTrigger, and its JSON is the key, so no two may be equal.
  const states = [{ size: 'sm' }, {}, { size: 'lg' }, { 'aria-invalid': true }] as const
  // The first select starts empty and the others take the option at their own index: low,
  // moderate, high and, for the disabled one, veryHigh. A sixth state would find no option and
  // start undefined. Disabled must reach the Select as well as the trigger, hence the check with
  // in, which works although most of the states lack that property.
  return [...states, { disabled: true } as const].map((state, index) => (
    <Select
      key={JSON.stringify(state)}
      defaultValue={index === 0 ? null : options[index]}
      disabled={'disabled' in state}
    >
      <SelectTrigger className="w-44" aria-label={t('voice.design.pitch.label')} {...state}>
        <SelectValue>{label}</SelectValue>
      </SelectTrigger>
      <SelectPopup>
        {options.map((option) => (
          <SelectItem key={option} value={option}>
            {label(option)}
          </SelectItem>
        ))}
      </SelectPopup>
    </Select>
  ))
}
