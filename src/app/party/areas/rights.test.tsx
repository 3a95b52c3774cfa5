/**
 * Who may run what: every verb that there is, asked for by everybody who can ask, on a card of the bank. Nothing is
 * carried out: whoever gets through the gate is told so.
 */
import { type Asker, SCANNED_WORD } from '@/actions/asker';
import { RIGHTS, type Right, rightsOf } from '@/actions/rights';
import { ActionService } from '@/actions/service/actionService';
import { ActionRepositoryService } from '@/actions/stored/actionRepository';
import { openWallet, PERSON_ID, type TestWallet } from '@/actions/testing/wallet';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import type { PlainObject } from '@/core/util/objects';
import { commandTable } from '../services/areaServices';

type VerbOn = Parameters<typeof import('@/actions/command/verb').verbOn>;
/** Whose it was, for each verb that looks for a card or a program. */
const mockFound = new Map<string, string | undefined>();

jest.mock('@/actions/command/verb', () => {
  const gate = jest.requireActual('@/actions/command/verb');
  const letIn = () => ({ success: true });
  const verb = (_handle: unknown, asking?: unknown) => gate.verb(letIn, asking);
  const verbOn = (subjectOf: VerbOn[0], _handle: unknown, asking?: unknown) => {
    const find: VerbOn[0] = async (data, run) => {
      const subject = await subjectOf(data, run);
      mockFound.set(`${run.command.object}.${run.command.action}`, subject?.masterId);
      return subject;
    };
    return gate.verbOn(find, letIn, asking);
  };
  const verbToward = (programOf: unknown) => gate.verbToward(programOf, letIn);
  return { ...gate, verb, verbOn, verbToward };
});

const ASKERS = {
  ownPage: { page: 'bank' },
  strangePage: { page: 'cafe' },
  scannedCode: { open: 'code' },
  keptCode: { open: 'code', isKept: true },
  link: { open: 'link' },
  pageByLink: { open: 'link', page: 'bank' },
  serversCode: SCANNED_WORD,
  push: undefined,
  kept: { isKept: true },
} satisfies Readonly<Record<string, Asker | undefined>>;
type By = keyof typeof ASKERS;

/** What they do they do with a card, or with what lies on one. */
const TOUCH_A_CARD = `
  bag.additems bag.build bag.checkin bag.clear bag.from bag.get bag.open bag.removeitems bag.updateitems bag.use
  card.clockin card.clockout card.discover card.qualified card.updateformdata engage.checkin interact.bottommodal
  interact.cancelnotify interact.notify location.checkin location.currentspot location.removespot location.setspot machine.pay
  media.getcalendar media.removecalendar message.request offer.redeem offer.request order.at order.cancel order.commit
  pay.authorize reward.request`;

/** Whoever opens a verb to links, which come from anywhere, decides here, too. */
const OPEN_TO_LINKS = `
  action.execute action.remote app.navto app.update bag.additems bag.open card.add card.request communicate.call
  communicate.email communicate.messaging communicate.sms engage.action engage.checkin engage.dialog
  engage.optionsdialog engage.primer interact.bottommodal interact.dialog interact.toast interact.vibrate
  location.navigate media.barcode media.scan media.takephoto message.request nfc.read offer.redeem
  offer.request order.card order.products order.store orvikcode.handle pay.addvalue pay.preview pay.request
  pay.requestpay place.viewmap place.viewnearest remote.do reward.request shop.inventory shop.pricing shop.product
  shop.variant track.event web.open`;

/** What names the bank, its card or something on it in other words than by the card's id. */
const TARGETS: Readonly<Record<string, PlainObject>> = {
  'card.discover': { cardMasterIds: ['bank'] },
  'card.qualified': { masterId: 'bank' },
  'card.updateformdata': { id: 'bank-card' },
  'interact.notify': { cardId: 'bank-card', persist: true },
  'media.getcalendar': { id: 'event' },
  'media.removecalendar': { id: 'event' },
  'message.request': { masterId: 'bank', cardId: 'bank-card', templateId: 't' },
  'offer.request': { masterId: 'bank', id: 'o' },
  'offer.redeem': { offerId: 'offer' },
  'reward.request': { masterId: 'bank', cardId: 'bank-card', id: 'r' },
};

let wallet: TestWallet;
let actions: ActionService;

beforeEach(async () => {
  wallet = await openWallet();
  const { bus: eventEmitter, database, services } = wallet;
  for (const id of ['bank', 'cafe']) {
    wallet.addMaster(id, { merchantId: `${id}s` });
    wallet.addCard(`${id}-card`, id);
  }
  eventEmitter.on<string>(Events.UI_DIALOG_SHOW, (request) =>
    (request as { onResult(answer: object): void }).onResult({ dismissed: true }),
  );
  const offerService = { getOffer: async () => ({ id: 'offer', cardId: 'bank-card' }) };
  openStore(MMKV_INSTANCE_IDS.CALENDAR).set('event', 'bank');
  setPartyServices({ ...services, offerService } as unknown as PartyServices);
  actions = new ActionService({
    eventEmitter,
    actionRepository: new ActionRepositoryService(database, eventEmitter, { getPersonId: () => PERSON_ID }),
    commands: commandTable,
    servicesOf: () => services,
  });
});
afterEach(() => {
  actions.dispose();
  clearPartyServices();
});

/** "asked" when it is up to the person, who would rather not. */
async function outcomeOf(object: string, action: string, by: By): Promise<Right | undefined> {
  const data = TARGETS[`${object}.${action}`] ?? { cardId: 'bank-card' };
  const { success, error } = await actions.execute({ object, action, data, context: { asker: ASKERS[by] } });
  if (success) return 'open';
  expect([object, action, ['no_permission', 'cancelled']]).toEqual([
    object,
    action,
    expect.arrayContaining([error?.code]),
  ]);
  return error?.code === 'cancelled' ? 'asked' : undefined;
}

const verbs = Object.entries(commandTable).flatMap(([object, build]) =>
  Object.keys(build().handlers).map((action) => ({ object, action, name: `${object}.${action}` })),
);

it('has decided for each verb whom it takes, and for no others', () => {
  const decided = Object.entries(RIGHTS).flatMap(([object, rows]) =>
    Object.keys(rows).map((row) => `${object}.${row}`),
  );
  expect(decided.sort()).toEqual(verbs.map(({ name }) => name).sort());
});

it('lets links do without a question what leads, shows or asks by itself', () => {
  const open = verbs.filter(({ object, action }) => rightsOf(object, action).links === 'open');
  expect(open.map(({ name }) => name).sort()).toEqual(OPEN_TO_LINKS.trim().split(/\s+/).sort());
});

const strictest = (one?: Right, other?: Right): Right | undefined =>
  one && other && ([one, other].includes('asked') ? 'asked' : 'open');

/** Their own questions show only further on, behind what is let in here. */
const ASKS_ITSELF = ['remote.api', 'pay.send', 'communicate.chat', 'system.fromclipboard', 'system.openapp'];

it('holds everybody to that, whichever way the card is named', async () => {
  for (const { object, action, name } of verbs) {
    const { codes, links, pages } = rightsOf(object, action);
    const outcomes: Partial<Record<By, Right>> = {};
    for (const by of Object.keys(ASKERS) as By[]) outcomes[by] = await outcomeOf(object, action, by);
    const asks = (right?: Right) => (ASKS_ITSELF.includes(name) && right ? 'open' : right);
    expect([name, outcomes]).toEqual([
      name,
      {
        ownPage: asks(pages),
        // Whether it touches a card says the class.
        strangePage: outcomes.strangePage && asks(pages),
        scannedCode: asks(codes),
        keptCode: asks(links),
        link: asks(links),
        pageByLink: asks(strictest(links, pages)),
        ...{ serversCode: 'open', push: 'open', kept: 'open' },
      },
    ]);
  }
});

it("keeps other brands' pages from the bank's card", async () => {
  const refused = [];
  mockFound.clear();
  for (const { object, action, name } of verbs) {
    if (rightsOf(object, action).pages && !(await outcomeOf(object, action, 'strangePage'))) refused.push(name);
  }
  // One that finds nothing was not tried: `TARGETS` says what to ask it for.
  expect([...mockFound].filter(([, masterId]) => masterId !== 'bank')).toEqual([]);
  expect(refused.sort()).toEqual(TOUCH_A_CARD.trim().split(/\s+/).sort());
});
