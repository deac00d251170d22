/*
 * Checks what the user reads when a collaborator request is refused or its answer has the wrong
 * shape. Prepared responses are put before the signed-in client, and the thrown error is compared
 * by name and message.
 */
import { expect, test, vi } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { signIn } from '../../../testing/signIn'
import { addDownline, getPayouts } from './collaborators'

vi.spyOn(console, 'error').mockReturnValue()

// A plain message is passed on. An empty one, one that comes with `issues` (even null) or an HTML
// page gives way to the client's text.
test.each([
  [400, '{"message":"E-mail sai."}', 'E-mail sai.'],
  [400, '{"message":""}', 'Không thể thêm cộng tác viên tuyến dưới.'],
  [400, '{"message":"Invalid input","issues":null}', 'Không thể thêm cộng tác viên tuyến dưới.'],
  [502, '<h1>Bad gateway</h1>', 'Không thể thêm cộng tác viên tuyến dưới.'],
  [404, '', 'Bạn chưa phải là cộng tác viên.'],
])('%i with %j tells the user "%s"', async (status, body, message) => {
  await i18n.changeLanguage('vi')
  const { answerNext } = await signIn()
  answerNext('/server/collaborators/me/downline', () => new Response(body, { status }))
  const name = status === 404 ? 'NotCollaboratorError' : 'Error'
  const added = addDownline({ email: 'a@example.com', commissionPercent: 1 })
  await expect(added).rejects.toMatchObject({ name, message })
})

test('a list of withdrawals in which one has no amount is none', async () => {
  const { answerNext } = await signIn()
  // `amountVnd` is missing, and one such entry fails the whole list.
  const payout = { id: '1', bankName: null, bankAccount: null, status: 'paid', requestedAt: '' }
  answerNext('/server/collaborators/me/payouts', () =>
    Response.json({ payouts: [payout], availableVnd: 0 }),
  )
  await expect(getPayouts()).rejects.toThrow('Không thể tải dữ liệu cộng tác viên.')
})
