/*
 * Shows the referrals screen in a set of scenes for the gallery. For each scene, prepare builds
 * the sample network, lets the scene's begin change it, hands its accounts to the online state and
 * then registers the scene's answers by path. So begin shapes the data behind the service, while
 * answers replace single responses, for states such as loading or refusal that data alone doesn't
 * bring about.
 */
import type { CollaboratorApplication } from '../../../../common/referrals'
import { sampleNetwork } from '../../../../service/referrals/sampleNetwork'
import type { Account } from '../../../../service/state'
import { answerNext, onlineState, serviceState } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { SampleScreen } from '../../../gallery/SampleScreen'
import { LONG_NAME } from '../../../gallery/sampleData'
import { ReferralsScreen } from '../screen/ReferralsScreen'

interface Scene {
  /** What differs from a collaborator who sells. */
  begin?(network: ReturnType<typeof sampleNetwork>): void
  /** Instead of the service's own, by the ends of their paths. */
  answers?: Record<string, () => Response | Promise<Response>>
}

const refuse = () => new Response(null, { status: 503 })
/**
 * The promise never settles, so a request that gets it stays pending and the screen goes on
 * loading.
 */
const never = () => new Promise<Response>(() => {})

/**
 * The order counts: 'Nothing loaded' takes the first two with slice(0, 2) and refuses them
 * together with FIRST.
 */
const LISTS = [
  'referrals/me/conversions',
  'referrals/me/referees',
  'collaborators/me/downline',
  'collaborators/me/invites',
  'collaborators/me/commissions',
  'collaborators/me/payouts',
]
const FIRST = ['referrals/me', 'collaborators/me/membership']
/**
 * Gives all paths the same function, not the same response, so that each call can make a new one.
 */
const all = (paths: string[], answer: () => Response | Promise<Response>) =>
  Object.fromEntries(paths.map((path) => [path, answer]))

/**
 * Contains the invites as well, because prepare adds one before begin runs.
 */
const NOTHING_SOLD = { sales: [], commissions: [], payouts: [], invites: [] }

/** Who has neither brought nor sold anything. */
const beginner = (application: CollaboratorApplication | null = null) => ({
  // Takes away the code and the membership too, and leaves lan as the only account, so that nobody
  // else in the network can count as brought by this user.
  begin: ({ state, lan }: ReturnType<typeof sampleNetwork>) => {
    Object.assign(lan, { referralCode: '', membership: null, application, ...NOTHING_SOLD })
    state.accounts = [lan]
  },
})

/**
 * Dated at the moment of the call, so the application looks as if it had just been sent.
 */
const applied = (status: CollaboratorApplication['status'], adminNote: string | null = null) => ({
  status,
  adminNote,
  createdAt: new Date().toISOString(),
})
/**
 * The account itself keeps no application, since beginner() sets null. What the screen shows comes
 * from the answer, which also lets canApply be chosen freely.
 */
const answerApplication = (application: CollaboratorApplication, canApply: boolean) => ({
  ...beginner(),
  answers: { 'collaborators/me/application': () => Response.json({ application, canApply }) },
})

/**
 * Fills the lists with 1000 entries each, copied from the first sample entry and given ids from
 * "0" to "999" so that rows stay distinct.
 */
function makeMany({ state, lan, minh }: ReturnType<typeof sampleNetwork>) {
  // The copies are shallow: nested objects are shared between them unless change replaces them. If
  // there is no first entry, the spread adds nothing and each entry has only what change returns.
  const times = <Entry,>(entry: Entry | undefined, change: (index: number) => Partial<Entry>) =>
    Array.from({ length: 1000 }, (_, index) => ({ ...(entry as Entry), ...change(index) }))
  const id = (index: number) => ({ id: String(index) })
  // Sales are told apart by orderId, the commissions and payouts by id.
  lan.sales = times(lan.sales[0], (index) => ({ orderId: String(index) }))
  lan.commissions = times(lan.commissions[0], id)
  lan.payouts = times(lan.payouts[0], id)
  // The change replaces user as a whole, so the other fields of minh's user have to be spread in
  // again. The index at the end keeps the long names different.
  const members = times<Account>(minh, (index) => ({
    user: { ...minh.user, id: String(index), name: `${LONG_NAME} ${index}` },
  }))
  state.accounts = [lan, ...members]
}

/**
 * An empty scene shows the sample network just as prepare sets it up. 'Lowest level' answers with
 * level and maxLevel both at 4 and canAddDownline false, so the three agree.
 */
const SCENES: Record<string, Scene> = {
  'A collaborator': {},
  'Nobody yet': beginner(),
  'First load': { answers: all(FIRST, never) },
  'Lists loading': { answers: all(LISTS, never) },
  'Nothing loaded': { answers: all([...FIRST, ...LISTS.slice(0, 2)], refuse) },
  'Lists not loaded': { answers: all(LISTS, refuse) },
  'No sales yet': {
    begin: ({ state, lan }) => {
      Object.assign(lan, NOTHING_SOLD)
      state.accounts = [lan]
    },
  },
  'A thousand rows': { begin: makeMany },
  'Lowest level': {
    answers: {
      'collaborators/me/membership': () =>
        Response.json({
          profile: {
            userId: '',
            level: 4,
            commissionPercent: 7.5,
            parentName: LONG_NAME,
            referralLink: '',
            canAddDownline: false,
            maxLevel: 4,
          },
        }),
    },
  },
  'In review': answerApplication(applied('pending'), false),
  'Not approved': answerApplication(applied('rejected', 'Hãy cho biết kênh bán của bạn.'), true),
}

function prepare({ begin, answers = {} }: Scene) {
  const network = sampleNetwork(serviceState)
  // Set before begin, so that a scene can still remove it.
  network.lan.invites = [{ id: 'khanh', email: 'khanh@example.com', commissionPercent: 15 }]
  begin?.(network)
  // Has to come after begin, because some scenes put a new array in state.accounts, and the old
  // one would be handed over otherwise.
  onlineState.accounts = network.state.accounts
  for (const [path, answer] of Object.entries(answers)) answerNext(`/server/${path}`, answer)
}

/** What users earn, with a service that answers well, badly or not at all. */
export const ReferralsPage = () => (
  <Scenes scenes={SCENES} prepare={prepare}>
    {() => <SampleScreen path="/referrals" screen={ReferralsScreen} />}
  </Scenes>
)
