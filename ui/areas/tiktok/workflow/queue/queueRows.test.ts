/*
 * Checks how the queue is ordered by day and within a day, and how it is summed up by account.
 * Both tests build their rows with one helper, which fills in a waiting video of account a on
 * 2027-01-02, so that each row spells out only what matters to its case.
 */
import { expect, test } from 'vitest'
import type { UploadRow } from '../../work/tiktokState'
import { daysOf, summarizeAccounts } from './queueRows'

/**
 * The name serves as the id too, so expectations can list rows by name; names within a test have
 * to differ.
 */
const row = (videoName: string, own: Partial<UploadRow> = {}): UploadRow => ({
  id: videoName,
  videoName,
  videoPath: `/${videoName}`,
  profileId: 'a',
  profileLabel: 'Shop A',
  status: 'queued',
  progress: null,
  asksPerson: false,
  errorCode: null,
  errorReason: null,
  tiktokPostUrl: null,
  appearsAt: null,
  day: '2027-01-02',
  updatedAt: null,
  isAccepted: false,
  isInDraft: false,
  isAccountGone: false,
  isRemade: false,
  evenPosted: false,
  ...own,
})

test('today comes first, and in it what needs the user', () => {
  const rows = [
    row('waits'),
    row('posted', { status: 'completed' }),
    row('login', { status: 'cancelled', errorCode: 'TikTokLoginExpired' }),
    row('cancelled', { status: 'cancelled' }),
    row('failed', { status: 'failed', errorCode: 'TikTokCopyrightBlocked' }),
    row('runs', { status: 'uploading' }),
    row('yesterday', { status: 'completed', day: '2027-01-01' }),
    row('in two days', { status: 'scheduled', day: '2027-01-04' }),
    row('tomorrow', { status: 'scheduled', day: '2027-01-03' }),
  ]
  // On the first day the ranks are 0 for runs, 1 for failed, 2 for waits, 3 for login and
  // cancelled, and 4 for posted. The sort is stable, so login stays ahead of cancelled as in the
  // input.
  expect(daysOf(rows, '2027-01-02').map((day) => day.rows.map(({ id }) => id))).toEqual([
    ['runs', 'failed', 'waits', 'login', 'cancelled', 'posted'],
    ['tomorrow'],
    ['in two days'],
    ['yesterday'],
  ])
})

test('an account that was removed keeps its name', () => {
  // With no profiles given, the account is found through its rows alone, and its label comes from
  // the first of them.
  const [account] = summarizeAccounts([row('1'), row('2', { status: 'failed' })], [])
  expect(account).toMatchObject({ total: 2, failed: 1, waiting: ['1'] })
  expect(account?.profile).toMatchObject({ label: 'Shop A', username: null, avatarUrl: null })
})
