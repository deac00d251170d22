/*
 * A tile is one button with a small picture of a design and its name below. The picture is
 * prepared before it is drawn: a freeform design has its texts baked in and is then arranged,
 * while another template gets sample texts. The tile keeps no state; the parent says whether it is
 * active and is told of a press through onSelect.
 */
import type { TemplateId } from '../../../../common/titles'
import { CutText } from '../../../kit/content/CutText'
import { useFontLoads } from '../../../timeline/text/useFontLoads'
import { arrangeTitle } from '../design/arrangeTitle'
import { bakeFreeformTexts } from '../design/layerTexts'
import { TitlePicture } from '../preview/TitlePicture'
import { withFixedSamples } from '../work/fixedTexts'
import { isFreeform, type TitleConfig } from '../work/titleTemplates'

interface TileNameProps {
  name: string
  /** Whose design it is, and who else has it. */
  note?: string
}

/**
 * The note is left out of the markup when it is missing or empty, so no blank second row remains.
 */
export const TileName = ({ name, note }: TileNameProps) => (
  <>
    <CutText className="max-w-full text-xs">{name}</CutText>
    {note && <CutText className="max-w-full text-muted-foreground text-xs">{note}</CutText>}
  </>
)

interface TemplateTileProps extends TileNameProps {
  /**
   * Presets leave this out and are drawn as freeform. It has to fit the config, because the config
   * alone decides how texts are filled in, while this id is handed on to the picture.
   */
  templateId?: TemplateId
  config: TitleConfig
  active: boolean
  disabled: boolean
  onSelect(): void
}

/** Shows a design on the ground that stands for a video. */
export const TemplateTile = ({
  name,
  note,
  templateId = 'freeform',
  config,
  active,
  disabled,
  onSelect,
}: TemplateTileProps) => {
  // Nothing is taken from the result. The picture measures its texts when it is drawn, so the
  // fonts matter to what the tile shows.
  useFontLoads()
  return (
    <button
      type="button"
      aria-pressed={active}
      disabled={disabled}
      onClick={onSelect}
      className="focus-ring disabled-look grid grid-cols-1 content-start justify-items-center gap-1.5 rounded-lg border border-transparent p-1.5 hover:bg-accent/50 aria-pressed:border-primary"
    >
      <span
        aria-hidden
        className="block forced-color-adjust-none overflow-hidden rounded-md [background:repeating-conic-gradient(#2a2a2a_0_25%,#1f1f1f_0_50%)_0_0/32px_32px]"
      >
        <TitlePicture
          templateId={templateId}
          config={
            isFreeform(config)
              ? arrangeTitle(bakeFreeformTexts(config))
              : withFixedSamples(templateId, config)
          }
          width={108}
          height={192}
        />
      </span>
      <TileName name={name} note={note} />
    </button>
  )
}
