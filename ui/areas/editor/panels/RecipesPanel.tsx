/*
 * Lists the entries of LOOK_RECIPES as buttons and, on a press, gives the primary clip that
 * recipe. The clip and its asset are read from the editor document, so the panel changes with it;
 * without a clip, a notice stands in place of the buttons. A press goes through actions.edit with
 * changeClip, whose callback passes the clip it is given to applyRecipe.
 */
import { Sparkles } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useWork } from '../../../project/work'
import { changeClip, findAsset, primaryClip } from '../document/editorDocument'
import { applyRecipe, LOOK_RECIPES } from '../presets/lookRecipes'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { EditorPanel, NothingChosen } from './EditorPanel'

/**
 * Object.keys yields plain strings, so the cast brings back the exact names from which the text
 * keys are built, such as videoEditor.recipes.viralLabel. A new recipe thus needs a Label and a
 * Desc text.
 */
const RECIPES = Object.keys(LOOK_RECIPES) as (keyof typeof LOOK_RECIPES)[]

/** Gives the selected clip a whole look in one press. */
export function RecipesPanel() {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const clip = useEditorDocument(primaryClip)
  // Stays without an asset while no clip is chosen or none is found. applyRecipe takes that too:
  // it then changes only the fades.
  const asset = useEditorDocument((document) => clip && findAsset(document, clip.assetId))
  return (
    <EditorPanel
      title={t('videoEditor.recipes.title')}
      subtitle={t('videoEditor.recipes.subtitle')}
    >
      {clip ? (
        <div className="grid gap-2">
          {RECIPES.map((recipe) => (
            <button
              key={recipe}
              type="button"
              className="focus-ring grid gap-1 rounded-xl border border-input p-3 text-start text-sm transition-colors hover:border-primary"
              onClick={() =>
                actions.edit(changeClip, clip.id, (own) =>
                  applyRecipe(own, LOOK_RECIPES[recipe], asset),
                )
              }
            >
              <span className="flex items-center gap-2 font-medium">
                <Sparkles aria-hidden className="size-4 text-primary" />
                {t(`videoEditor.recipes.${recipe}Label`)}
              </span>
              <span className="text-muted-foreground">
                {t(`videoEditor.recipes.${recipe}Desc`)}
              </span>
            </button>
          ))}
        </div>
      ) : (
        <NothingChosen>{t('videoEditor.recipes.needSelection')}</NothingChosen>
      )}
    </EditorPanel>
  )
}
