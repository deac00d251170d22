/*
 * Serves two routes: one says whether a language model is set up, the other turns a prompt into
 * text. With a model, its answer or its failure is final, and the rules and drafts are not tried.
 * Without one, edits go through followRules and the other kinds through COPY_DRAFTS. Results are
 * sent as `content`, refusals as `message` in the language of the request.
 */
import { type Context, Hono } from 'hono'
import type { z } from 'zod'
import { type aiAssistant, aiAssistRequest } from '../../common/assistant'
import { bodyOf } from '../body'
import { languageOf } from '../pages/layout'
import { COPY_DRAFTS, copyInstruction } from './copy'
import { followRules } from './editRules'
import { type ChatMessage, type LanguageModel, ModelError } from './languageModel'
import { assistantTexts } from './texts'

/** Writes texts for videos, and the commands that change one. */
export const assistant = (model?: LanguageModel) =>
  new Hono()
    .get('/assistant', (c) => c.json({ standIn: !model } satisfies z.infer<typeof aiAssistant>))
    .post('/assist', async (c) => {
      const { kind, prompt } = await bodyOf(c, aiAssistRequest)
      const texts = assistantTexts[languageOf(c)]
      if (model) {
        const asked: ChatMessage = { role: 'user', content: prompt }
        const messages: ChatMessage[] =
          kind === 'edit' ? [asked] : [{ role: 'system', content: copyInstruction(kind) }, asked]
        try {
          return c.json({ content: await model.ask(messages, c.req.raw.signal) })
        } catch (error) {
          if (!(error instanceof ModelError)) throw error
          const { problem, status } = error
          // A busy model that answered 429 gives the text for `busy` followed by " (429)"; a
          // timeout has no status, so nothing is appended.
          return refuse(c, `${texts[problem]}${status ? ` (${status})` : ''}`, 502)
        }
      }
      if (kind === 'edit') {
        const answer = followRules(prompt)
        // The commands are JSON within a string, so `content` has the same type as a model's
        // answer.
        if ('commands' in answer) return c.json({ content: JSON.stringify(answer.commands) })
        if ('byHand' in answer) return refuse(c, texts.byHand[answer.byHand], 422)
        const { notUnderstood, needsQuotes } = answer
        return refuse(c, texts[needsQuotes ? 'needsQuotes' : 'notUnderstood'](notUnderstood), 422)
      }
      const draft = COPY_DRAFTS[kind]
      return draft ? c.json({ content: draft(prompt) }) : refuse(c, texts.cannotRewrite, 422)
    })

/** The application shows the message as it is. */
const refuse = (c: Context, message: string, status: 422 | 502) => c.json({ message }, status)
