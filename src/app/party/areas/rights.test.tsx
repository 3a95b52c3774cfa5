/**
 * Who may run what: every verb that there is, asked for by everybody who can ask, on a card of the bank. Nothing is
 * carried out: whoever gets through the gate is told so.
 */
import { type Asker, FRESH_CODE, FRESH_WORD } from '@/actions/asker';
import type { Grant } from '@/actions/command/verb';
import { ActionService } from '@/actions/service/actionService';
import { ActionRepositoryService } from '@/actions/stored/actionRepository';
import { openWallet, PERSON_ID, type TestWallet } from '@/actions/testing/wallet';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import type { PlainObject } from '@/core/util/objects';
import { commandTable } from '../services/areaServices';

jest.mock('@/actions/command/verb', () => {
  const gate = jest.requireActual('@/actions/command/verb');
  const letIn = () => ({ success: true });
  const verb = (grant: string, subjectOf: unknown, handle?: unknown) =>
    handle ? gate.verb(grant, subjectOf, letIn) : gate.verb(grant, letIn);
  return { ...gate, verb };
});

const ASKERS = {
  ownPage: { page: 'bank' },
  strangePage: { page: 'cafe' },
  printedCode: { open: 'code' },
  link: { open: 'link' },
  sealedCode: FRESH_CODE,
  serversCode: FRESH_WORD,
  push: undefined,
  kept: { isKept: true },
} satisfies Readonly<Record<string, Asker | undefined>>;
type By = keyof typeof ASKERS;

const [ALL, OWN, ITSELF] = ['anyone', 'ownBrand', 'brandItself'] as const;

/** Whoever adds a verb decides here, too: this list and the classes have to agree. */
const GRANTS: Readonly<Record<string, Readonly<Record<string, Grant>>>> = {
  action: { execute: ALL, remote: ALL },
  app: { navto: ALL, colorscheme: ALL, sync: ALL, update: ALL, upgrade: ALL },
  bag: {
    ...{ build: OWN, additems: OWN, updateitems: OWN, removeitems: OWN, checkin: OWN },
    ...{ get: OWN, use: OWN, open: OWN, from: OWN, clear: OWN },
  },
  card: { request: ALL, add: ALL, qualified: ALL, discover: ALL, clockin: OWN, clockout: OWN, updateformdata: ITSELF },
  communicate: { call: ALL, email: ALL, sms: ALL, chat: ALL, messaging: ALL },
  engage: {
    ...{ dialog: ALL, optionsdialog: ALL, next: ALL, auth: ALL, rateapp: ALL, action: ALL, primer: ALL },
    checkin: OWN,
  },
  file: { share: ALL, download: ALL, write: ALL },
  form: { validate: ALL, hourssettings: ALL, openinghours: ALL, showpicker: ALL },
  interact: {
    ...{ showloading: ALL, hideloading: ALL, dialog: ALL, inputdialog: ALL, toast: ALL, vibrate: ALL, playsound: ALL },
    ...{ bottommodal: OWN, notify: OWN, cancelnotify: OWN },
  },
  location: {
    ...{ navigate: ALL, current: ALL, distance: ALL, duration: ALL, nearestplaces: ALL, address: ALL, position: ALL },
    ...{ at: ALL, checkin: OWN, setspot: OWN, removespot: OWN, currentspot: OWN },
  },
  machine: { pay: OWN },
  media: {
    ...{ scan: ALL, barcode: ALL, addcalendar: ALL, takephoto: ALL, choosephoto: ALL },
    ...{ getcalendar: ITSELF, removecalendar: ITSELF },
  },
  message: { request: OWN },
  network: { info: ALL },
  nfc: { read: ALL, write: ALL, setpassword: ALL, removepassword: ALL },
  offer: { request: OWN, redeem: OWN },
  order: { at: OWN, card: ALL, products: ALL, commit: ITSELF, cancel: ITSELF, store: ALL },
  orvikcode: { decode: ALL, handle: ALL, validate: ALL },
  pay: { getorder: ALL, request: ALL, preview: ALL, requestpay: ALL, send: ALL, addvalue: ALL, authorize: OWN },
  permissions: { request: ALL, check: ALL, ask: ALL },
  place: { viewmap: ALL, viewnearest: ALL },
  remote: { do: ALL, api: ALL, connect: ALL, send: ALL, close: ALL, clean: ALL },
  reward: { request: OWN },
  shop: {
    ...{ browse: ALL, search: ALL, filter: ALL, category: ALL, product: ALL, variant: ALL, inventory: ALL },
    ...{ pricing: ALL, likebrand: ALL, brand: ALL, products: ALL },
  },
  sync: { all: ALL, model: ALL, cache: ALL },
  system: { settings: ALL, time: ALL, timesync: ALL, toclipboard: ALL, fromclipboard: ALL, openapp: ALL },
  track: { log: ALL, event: ALL, watch: ALL },
  web: { open: ALL },
};

/** What names the bank's card in other words than its id. */
const TARGETS: Readonly<Record<string, PlainObject>> = {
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
async function outcomeOf(object: string, action: string, by: By): Promise<'in' | 'asked' | 'refused'> {
  const data = TARGETS[`${object}.${action}`] ?? { cardId: 'bank-card' };
  const { success, error } = await actions.execute({ object, action, data, context: { asker: ASKERS[by] } });
  if (success) return 'in';
  expect([object, action, ['no_permission', 'cancelled']]).toEqual([
    object,
    action,
    expect.arrayContaining([error?.code]),
  ]);
  return error?.code === 'cancelled' ? 'asked' : 'refused';
}

const verbs = Object.entries(commandTable).flatMap(([object, build]) =>
  Object.entries(build().handlers).map(([action, { grant }]) => ({ object, action, grant })),
);

it('has decided for each verb whom it takes', () => {
  const decided: Record<string, Record<string, string>> = {};
  for (const { object, action, grant } of verbs) decided[object] = { ...decided[object], [action]: grant };
  expect(decided).toEqual(GRANTS);
});

/** Who doesn't simply get in. */
const LIMITS: Readonly<Partial<Record<Grant, Partial<Record<By, string>>>>> = {
  anyone: {},
  ownBrand: { strangePage: 'refused' },
  brandItself: { strangePage: 'refused', printedCode: 'asked', link: 'asked', sealedCode: 'asked' },
};

it('holds everybody to that, whichever way the card is named', async () => {
  for (const { object, action, grant } of verbs) {
    const limits: Partial<Record<By, string>> = {};
    for (const by of Object.keys(ASKERS) as By[]) {
      const outcome = await outcomeOf(object, action, by);
      if (outcome !== 'in') limits[by] = outcome;
    }
    expect([object, action, limits]).toEqual([object, action, LIMITS[grant]]);
  }
});
