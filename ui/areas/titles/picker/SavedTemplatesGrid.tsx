/*
 * Shows the saved designs from the server list, followed by those that only the project still
 * holds. A click on one the project has passes just its id, so the user's changes to it are kept.
 * One it doesn't have first goes through inlineTemplateImages and is then handed over whole. While
 * that runs the tiles can't be chosen, so two designs are not applied at once. If it fails, the
 * error is logged, a toast appears and the list is fetched again.
 */
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { describeError, logError } from '../../../client/logging'
import { Spinner } from '../../../kit/controls/Spinner'
import { normalizeTextLook } from '../clips/textLook'
import type { TitleConfig } from '../work/titleTemplates'
import type { SavedTitle } from '../work/titleVideo'
import { NewerTemplateTile } from './NewerTemplateTile'
import { SavedTemplateMenu } from './SavedTemplateMenu'
import { type Design, inlineTemplateImages, type SavedTitleTemplate } from './savedTemplates'
import { TemplateTile } from './TemplateTile'
import { useRequestProblem, useSavedTitleTemplates } from './useSavedTitleTemplates'

interface SavedTemplatesGridProps {
  chosen: string
  disabled: boolean
  /** Those that this project has, maybe from somebody else, or deleted meanwhile. */
  kept: Record<string, SavedTitle>
  /** Of such a one, as the user has left it. */
  designOf(id: string): TitleConfig
  /** With the design, where the project doesn't have it yet. */
  onChoose(id: string, loaded?: SavedTitle): void
}

/** The designs that the user has saved, and those that their team shares. */
export function SavedTemplatesGrid({
  chosen,
  disabled,
  kept,
  designOf,
  onChoose,
}: SavedTemplatesGridProps) {
  const { t } = useTranslation()
  const problemOf = useRequestProblem()
  const { data: templates, error, refetch } = useSavedTitleTemplates()
  const applying = useMutation({ mutationFn: inlineTemplateImages })
  // Only the config goes through the mutation; name and templateId are taken from the tile that
  // was clicked. The caption look is split off from the config and normalized, since SavedTitle
  // keeps the two apart.
  const apply = (id: string, name: string, design: Design) =>
    // Who has gone elsewhere meanwhile doesn't want it any more, so this is not for the mutation itself.
    applying.mutate(design, {
      onSuccess: ({ captionLook, ...config }) =>
        onChoose(id, {
          name,
          templateId: design.templateId,
          config,
          captionLook: normalizeTextLook(captionLook),
        }),
      onError(failure) {
        logError(`[title-templates] apply failed: ${describeError(failure)}`)
        toast.error(t('titleWorkflow.saved.applyError'))
        void refetch() // it may have been deleted meanwhile, with its pictures
      },
    })

  // Only while there is neither a list nor an error. A list loaded earlier stays on show even if
  // fetching it again fails.
  if (!templates && !error) {
    return <Spinner className="mx-auto my-3 size-5 text-muted-foreground" />
  }
  // With a and b kept and a list of b and c, others holds a alone, and the grid shows b, c, a. If
  // the list couldn't be loaded, all that is kept lands here, so the project's designs can still
  // be chosen below the error message.
  const others = Object.entries(kept).filter(([id]) => !templates?.some((one) => one.id === id))
  return (
    <div className="grid gap-3">
      {!templates && error && (
        <p role="alert" className="py-3 text-destructive-foreground text-sm">
          {problemOf(error, 'loadError')}
        </p>
      )}
      {templates?.length === 0 && others.length === 0 && (
        <p className="py-3 text-muted-foreground text-sm">{t('titleWorkflow.saved.empty')}</p>
      )}
      <div className="grid grid-cols-2 gap-3 empty:hidden">
        {templates?.map((template) => {
          // Without a config there is nothing to draw, and the tile for newer designs takes its
          // place; the menu is there all the same if the design is the user's own. For a kept
          // design the project's version is drawn, not the one in the list.
          const { id, name, templateId, config, mine } = template
          return (
            <div key={id} className="relative grid grid-cols-1">
              {config ? (
                <TemplateTile
                  name={name}
                  note={noteOf(template)}
                  templateId={templateId}
                  config={id in kept ? designOf(id) : config}
                  active={id === chosen}
                  disabled={disabled || applying.isPending}
                  onSelect={() =>
                    id in kept ? onChoose(id) : apply(id, name, { templateId, config })
                  }
                />
              ) : (
                <NewerTemplateTile name={name} note={noteOf(template)} />
              )}
              {mine && <SavedTemplateMenu template={template} />}
            </div>
          )
        })}
        {others.map(([id, { name, templateId }]) => (
          <TemplateTile
            key={id}
            name={name}
            note={t('titleWorkflow.saved.ofProject')}
            templateId={templateId}
            config={designOf(id)}
            active={id === chosen}
            disabled={disabled || applying.isPending}
            onSelect={() => onChoose(id)}
          />
        ))}
      </div>
    </div>
  )

  // The owner's name comes first, for a design from somebody else is here because it is shared.
  // The user's own gets a badge when shared and no note otherwise. Being a function declaration,
  // it can be used above the place where it stands.
  function noteOf({ mine, shared, ownerName }: SavedTitleTemplate) {
    if (!mine) return t('titleWorkflow.saved.sharedBy', { name: ownerName })
    return shared ? t('titleWorkflow.saved.sharedBadge') : undefined
  }
}
