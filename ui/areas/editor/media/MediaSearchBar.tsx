/*
 * Draws the search field and the layout switch of the media library. Neither value is held in the
 * component: typing, clearing and swapping each hand changeMediaView just the field that changes,
 * and the bar draws itself again from the mediaView atom. So other code, such as addMadeFiles, can
 * empty the query and the field follows.
 */
import { useAtom } from '@xstate/store-react'
import { LayoutGrid, List, Search, X } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { Input } from '../../../kit/controls/Input'
import { changeMediaView, mediaView } from '../work/editorView'

/** Finds files by their names, and shows all as pictures or as a list. */
export function MediaSearchBar() {
  const { t } = useTranslation()
  const { query, layout } = useAtom(mediaView)
  // The button stands for the layout it leads to, not the present one: in a grid it has the list
  // icon and a press sets 'list'.
  const isGrid = layout === 'grid'
  // Ties the frame to the input, so that a click on the search icon focuses the field too.
  const fieldId = useId()
  return (
    <div className="flex items-center gap-1">
      <label htmlFor={fieldId} className="field-frame items-center ps-2.5" data-slot="input-group">
        <Search aria-hidden className="size-4 shrink-0 text-muted-foreground" />
        <Input
          id={fieldId}
          unstyled
          type="search"
          className="text-ellipsis"
          value={query}
          aria-label={t('videoEditor.media.searchPlaceholder')}
          placeholder={t('videoEditor.media.searchPlaceholder')}
          onChange={({ currentTarget }) => changeMediaView({ query: currentTarget.value })}
        />
        {query !== '' && (
          <Button
            variant="ghost"
            size="icon-xs"
            className="me-1"
            aria-label={t('videoEditor.media.searchClear')}
            onClick={() => changeMediaView({ query: '' })}
          >
            <X />
          </Button>
        )}
      </label>
      <IconAction
        label={t('videoEditor.media.swap')}
        onClick={() => changeMediaView({ layout: isGrid ? 'list' : 'grid' })}
      >
        {isGrid ? <List /> : <LayoutGrid />}
      </IconAction>
    </div>
  )
}
