/*
 * Lets the user pick a kind of text, describe it and have it written, then edit, copy or insert
 * what came back. The parts share no props for this but meet in the atoms of copy: the card sets
 * the kind and the prompt, copy.write is started from the button, and the outcome reads the
 * result. From that result a query derives the texts that can be placed in the video, and it does
 * so again whenever the user edits the result.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import { PenLine, Plus, Sparkles } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AI_COPY_KINDS } from '../../../../../common/assistant'
import { queryClient } from '../../../../client/queryClient'
import { Button } from '../../../../kit/controls/Button'
import { CopyButton } from '../../../../kit/controls/CopyButton'
import { PresetToggleGroup } from '../../../../kit/controls/PresetToggleGroup'
import { Textarea } from '../../../../kit/controls/Textarea'
import { useWork } from '../../../../project/work'
import type { PlacedText } from '../../presets/texts'
import { editorWork } from '../../work/editorWork'
import { useIsAssistantSimple } from '../work/assistantQuery'
import { offersOf } from '../work/copyOffers'
import { AiCard, AskButton, Problem, useOutcomeInSight } from './AiCard'

/** Writes texts that go with the video. */
export function CopyPanel() {
  const { t } = useTranslation()
  const { copy } = useWork(editorWork).assistant
  const kind = useAtom(copy.kind)
  const prompt = useAtom(copy.prompt)
  const isWriting = useAtom(copy.isWriting)
  const isSimple = useIsAssistantSimple()
  // With the simple assistant the rewrite kind is not offered. The other kinds keep the order of
  // AI_COPY_KINDS.
  const kinds = AI_COPY_KINDS.filter((value) => !isSimple || value !== 'rewrite')
  return (
    <AiCard
      icon={PenLine}
      title={t('videoEditor.aiPanel.generate')}
      subtitle={isSimple ? t('videoEditor.aiSimple.drafts') : undefined}
    >
      <PresetToggleGroup
        aria-label={t('videoEditor.aiPanel.generate')}
        className="w-full flex-wrap *:grow"
        value={kind}
        presets={kinds.map((value) => ({
          value,
          label: t(`videoEditor.aiPanel.${value}`),
        }))}
        onSelect={(chosen) => copy.kind.set(chosen)}
      />
      <Textarea
        aria-label={t('videoEditor.aiPanel.promptPlaceholder')}
        placeholder={t('videoEditor.aiPanel.promptPlaceholder')}
        value={prompt}
        onChange={({ target }) => copy.prompt.set(target.value)}
      />
      <AskButton
        icon={Sparkles}
        isBusy={isWriting}
        disabled={prompt.trim() === ''}
        onAsk={copy.write}
        onCancel={copy.cancel}
      >
        {t('videoEditor.aiPanel.generate')}
      </AskButton>
      <Outcome />
    </AiCard>
  )
}

function Outcome() {
  const { copy } = useWork(editorWork).assistant
  const problem = useAtom(copy.problem)
  const result = useAtom(copy.result)
  // This is the kind of the result, not copy.kind, which the toggle above sets for the next text.
  // Label and offers have to fit the text that is there.
  const kind = useAtom(copy.resultKind)
  // The result is part of the key, so each letter typed into it asks for new offers. Keeping the
  // previous data leaves the buttons standing until those arrive, and a gcTime of 0 drops the
  // offers of every earlier wording instead of piling them up.
  const { data: offers = [], isFetching } = useQuery(
    {
      queryKey: ['copyOffers', kind, result],
      queryFn: () => offersOf(kind, result),
      placeholderData: keepPreviousData,
      gcTime: 0,
    },
    queryClient,
  )
  // The offers come later than the text and make the block taller, so the hook is told about both.
  const outcome = useOutcomeInSight(useAtom(copy.isWriting), !isFetching)
  return (
    <div ref={outcome} className="grid gap-3 empty:hidden">
      {problem && <Problem>{problem}</Problem>}
      {result && <Written offers={offers} />}
    </div>
  )
}

/**
 * Typing here writes to copy.result, which the parent reads for its query, so the offers follow
 * the edited text.
 */
function Written({ offers }: { offers: PlacedText[] }) {
  const { t } = useTranslation()
  const { copy } = useWork(editorWork).assistant
  const result = useAtom(copy.result)
  const kind = useAtom(copy.resultKind)
  // One offer gives a single insert button. Three offers give a list of three, the first included,
  // since the list runs over offers and not over others. None leaves just the copy button. Either
  // way copy.insert gets the chosen offer along with the whole set.
  const [first, ...others] = offers
  return (
    <>
      <Textarea
        aria-label={t(`videoEditor.aiPanel.${kind}`)}
        value={result}
        onChange={({ target }) => copy.result.set(target.value)}
      />
      <div className="flex gap-2 *:grow *:basis-0">
        {first && others.length === 0 && (
          <Button variant="outline" onClick={() => copy.insert(first, offers)}>
            {t('videoEditor.aiPanel.insert')}
          </Button>
        )}
        <CopyButton
          variant="outline"
          className="sm:h-8"
          text={result}
          label={t('videoEditor.aiPanel.copy')}
        />
      </div>
      {others.length > 0 && (
        <div className="grid gap-2">
          <p className="text-muted-foreground text-xs">{t('videoEditor.aiPanel.insertOne')}</p>
          {offers.map((offer) => (
            <Button
              key={offer.text.content}
              variant="outline"
              className="h-auto justify-start whitespace-normal py-1.5 text-start sm:h-auto"
              onClick={() => copy.insert(offer, offers)}
            >
              <Plus />
              {offer.text.content}
            </Button>
          ))}
        </div>
      )}
    </>
  )
}
