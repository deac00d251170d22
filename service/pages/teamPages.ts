/*
 * Shows the owner of a team who is in it and who could be, and carries out the button pressed. The
 * account comes from the visit, and its own team is looked up anew for each request. After a POST
 * the browser is sent back to the page, which lists everybody by their new place, whether or not
 * something changed.
 */
import type { Context } from 'hono'
import { html } from 'hono/html'
import type { Team } from '../../common/account'
import type { OnlineUser } from '../../common/online'
import { asNow } from '../session'
import type { Account, ServiceState } from '../state'
import { isIn, letGo, ownTeam, type TeamVisits, takeIn } from '../teams'
import { partDesigns } from '../titleTemplates'
import { page, person, textsFor } from './layout'
import { backToPage, checkFormToken, type Visit, visitPages } from './visits'

/** Where users take others into their team, and let them go. */
export const teamPages = (state: ServiceState, visits: TeamVisits) =>
  visitPages(state, visits)
    .get('/:pageId', (c) => {
      const { visit, account } = c.var
      const team = ownTeam(account)
      return team ? teamPage(c, visit, account, team, state.accounts) : c.notFound()
    })
    .post('/:pageId', async (c) => {
      const { visit, account } = c.var
      const { formToken, taken, gone } = await c.req.parseBody()
      checkFormToken(visit, formToken)
      const team = ownTeam(account)
      // The pressed button names the field, `taken` or `gone`, and its value is the user's id. The
      // other field is undefined and matches nobody.
      const other = state.accounts.find(({ user }) => [taken, gone].includes(user.id))
      // Owners can neither take in nor let go themselves.
      if (team && other && other !== account) {
        // Both come before the changes, so that a failure to keep the state undoes the membership
        // and the designs together.
        c.var.ifNotKept(asNow(other, 'teams'))
        c.var.ifNotKept(asNow(state, 'titleTemplates'))
        // Makes a repeated press harmless: a member isn't taken in twice, and somebody already
        // gone isn't let go again.
        const isMember = isIn(other, team.teamId)
        if (taken && !isMember) takeIn(other, team)
        if (gone && isMember) {
          letGo(other, team.teamId)
          partDesigns(state, other, { teamId: team.teamId, ownerId: account.user.id })
        }
      }
      return backToPage(c, visit)
    })

function teamPage(
  c: Context,
  { formToken }: Visit,
  { user: owner }: Account,
  { teamId, name }: Team,
  accounts: Account[],
) {
  const t = textsFor(c)
  // Leaves the owner out of both lists, as the page shows them apart, without a button.
  const usersOf = (isWanted: (account: Account) => boolean) =>
    accounts.filter(isWanted).flatMap(({ user }) => (user.id === owner.id ? [] : user))
  const members = usersOf((account) => isIn(account, teamId))
  const others = usersOf((account) => !isIn(account, teamId))
  const people = (users: OnlineUser[], answer: 'taken' | 'gone', label: string) =>
    users.map(
      ({ id, name, email }) =>
        html`<li>${person(name, email)}<button name="${answer}" value="${id}" aria-label="${label}: ${name}">${label}</button></li>`,
    )
  return page(
    c,
    t.teamTitle(name),
    html`<p>${t.team}</p>
      <form method="post">
        <input type="hidden" name="formToken" value="${formToken}" />
        <h2>${t.teamMembers}</h2>
        <ul class="people"><li>${person(owner.name, t.teamOwner)}</li>${people(members, 'gone', t.letGo)}</ul>
        <h2>${t.takeIn}</h2>
        ${
          others.length > 0
            ? html`<ul class="people">${people(others, 'taken', t.take)}</ul>`
            : html`<p class="hint">${members.length > 0 ? t.everybodyIn : t.nobodyElse}</p>`
        }
      </form>`,
  )
}
