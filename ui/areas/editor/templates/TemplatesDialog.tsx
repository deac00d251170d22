/*
 * Offers the starter templates as cards in a dialog and puts the chosen one into the document.
 * Whether it is open lives in the atom `isChoosingTemplate`, so other parts of the editor can open
 * it without a prop. A pick makes the edit, moves the playhead to where the new texts can be seen,
 * and then closes the dialog.
 */
import { useAtom } from '@xstate/store-react'
import { BadgePercent, BookOpen, ListOrdered, type LucideIcon, Star } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import {
  Dialog,
  DialogDescription,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { useWork } from '../../../project/work'
import {
  applyStarterTemplate,
  FIRST_SEEN_SEC,
  STARTER_TEMPLATES,
} from '../presets/starterTemplates'
import { isChoosingTemplate } from '../work/editorView'
import { editorWork } from '../work/editorWork'

/**
 * Taken from the presets, so the ids used for icons, cards and translations can't name a template
 * that isn't there.
 */
type TemplateId = keyof typeof STARTER_TEMPLATES

/**
 * Its keys are also the list of cards, in this order. The type asks for an icon per template, so
 * none can be left out of the dialog by mistake.
 */
const ICONS: Record<TemplateId, LucideIcon> = {
  review: Star,
  sale: BadgePercent,
  storytime: BookOpen,
  tutorial: ListOrdered,
}

/** The user begins with texts that are ready made. */
export function TemplatesDialog() {
  const { t } = useTranslation()
  const { actions, clock } = useWork(editorWork)
  function onPick(id: TemplateId) {
    // Goes through the editor's actions like other edits, with the template handed on as an
    // argument to the edit function.
    actions.edit(applyStarterTemplate, STARTER_TEMPLATES[id])
    clock.seek(FIRST_SEEN_SEC) // at its start, there is nothing to see of them
    isChoosingTemplate.set(false)
  }
  return (
    <Dialog open={useAtom(isChoosingTemplate)} onOpenChange={isChoosingTemplate.set}>
      <DialogPopup className="max-w-3xl">
        <DialogHeader>
          <DialogTitle>{t('videoEditor.templates.title')}</DialogTitle>
          <DialogDescription>{t('videoEditor.templates.subtitle')}</DialogDescription>
        </DialogHeader>
        <DialogPanel className="grid gap-3 sm:grid-cols-2 lg:grid-cols-4">
          {(Object.keys(ICONS) as TemplateId[]).map((id) => (
            <TemplateCard key={id} id={id} onPick={() => onPick(id)} />
          ))}
        </DialogPanel>
      </DialogPopup>
    </Dialog>
  )
}

function TemplateCard({ id, onPick }: { id: TemplateId; onPick(): void }) {
  const { t } = useTranslation()
  // The accent has to be a six-digit hex colour, as the card appends '22' for the alpha of its
  // background: '#ff0000' becomes '#ff000022', which is about 13 % opaque.
  const { accent } = STARTER_TEMPLATES[id]
  // JSX takes a name for a component only if it begins with a capital, hence the variable.
  const Icon = ICONS[id]
  return (
    <button
      type="button"
      className="focus-ring flex flex-col gap-2 rounded-xl border border-input p-4 text-start text-sm transition-colors hover:border-primary"
      onClick={onPick}
    >
      <span
        aria-hidden
        className="grid size-10 place-items-center rounded-lg [&>svg]:size-5"
        style={{ color: accent, background: `${accent}22` }}
      >
        <Icon />
      </span>
      <span className="font-medium">{t(`videoEditor.templates.${id}Label`)}</span>
      <span className="mt-auto text-muted-foreground">{t(`videoEditor.templates.${id}Desc`)}</span>
    </button>
  )
}
