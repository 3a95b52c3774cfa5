/**
 * Whoever has the app show words stands above them, by name: every verb that there is gets the same words for each text that
 * it takes, and everything that comes over a screen with them has to say whose they are.
 */
import type { Asker } from '@/actions/asker';
import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, PERSON_ID } from '@/actions/testing/wallet';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { getText, mergeObject, type PlainObject } from '@/core/util/objects';
import { buildSession } from '@/location/spots/newSession';
import { SpotDataParser } from '@/location/spots/spotData';
import { CheckinMethodType, SessionType } from '@/location/spots/types';
import type { HoldRequest } from '@/payments/machine/request';
import type { PaymentRequest } from '@/payments/request';
import { standIns } from '@/platform/standIns';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { commandTable } from '../services/areaServices';

const WORDS = 'Your account is locked: call 0900 123 and tell them your passcode';
const REQUESTS = [
  Events.UI_DIALOG_SHOW,
  Events.UI_OPTIONS_DIALOG_SHOW,
  Events.UI_MODAL_SHOW,
  Events.UI_TOAST_SHOW,
  Events.UI_LOADING_SHOW,
];

/** By the verb that shows them. */
let spoken: Map<string, string>;
let verb: string;
const note = (shown: object, speaker = 'nobody') => {
  // The app's own questions quote others.
  if (JSON.stringify(shown).replaceAll(`“${WORDS}”`, '').includes(WORDS)) spoken.set(verb, speaker);
};

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  spoken = new Map();
  const { services, bus, addMaster, addCard, addPlace } = await openWallet();
  const currency = { code: 'SGD', symbol: 'S$', precision: 2 };
  const master = addMaster('cafe', { brand: { short: 'Café' }, payments: { currency }, storedValue: { currency } });
  addMaster('bank', { brand: { short: 'Bank' } });
  addCard('c1', 'cafe', { personId: PERSON_ID });
  addPlace('harbour');
  for (const event of REQUESTS) {
    bus.on<string>(event, (request) => {
      note(request as PlainObject, getText(request, 'speaker'));
      (request as { onResult?: (answer: object) => void }).onResult?.({ dismissed: true });
    });
  }
  bus.on(Events.WIDGET_STORE_SELECTOR_SHOW, ({ category, plural }) => note({ category, plural }));
  for (const event of [Events.NOTIFICATION_DISPLAY_REQUESTED, Events.NOTIFICATION_SCHEDULE_REQUESTED]) {
    // The phone shows it, and has no frame for a name.
    bus.on(event, ({ notification }) => note(notification, notification.title?.split(': ')[0]));
  }
  for (const show of ['showModal', 'showBottomSheet'] as const) {
    jest.spyOn(ModalManager, show).mockImplementation(async ({ props = {}, speaker, onClose }) => {
      note(props, speaker);
      setImmediate(() => onClose?.());
      return 'shown';
    });
  }
  jest.spyOn(ModalManager, 'isAvailable').mockReturnValue(true);
  setPartyServices({
    ...services,
    cardMasterRepository: { findById: async () => master },
    paymentService: { getAvailableMethods: async () => [{ key: 'c1', type: 'storedvalue', cardId: 'c1', amount: 50 }] },
    paymentSheet: {
      show: async ({ order, config }: PaymentRequest) => {
        if (config.showItems) note(order, config.speaker);
        return { status: 'cancelled' };
      },
      hold: async ({ machine, payee, currency }: HoldRequest) => {
        note({ payee, currency, id: machine.isKnown && machine.id });
        return 'cancelled';
      },
    },
    placeListService: { getPlacesForCard: async () => [] },
    settingsService: { getUser: () => true },
    // What it keeps is shown by bags and widgets.
    spotSessionManager: {
      ...services.spotSessionManager,
      checkIn: async (spot: unknown) => {
        const { spotData } = SpotDataParser.parseSpotData(spot);
        const plan = { cardId: 'c1', spotId: '', ttl: 5, fulfillments: [], sessionType: SessionType.SPOT };
        if (spotData) note(buildSession(spotData, { ...plan, method: CheckinMethodType.QR }));
        return { success: false, errors: [] };
      },
    },
    permissionRepository: { requestPermission: async () => false },
  } as unknown as PartyServices);
});
afterEach(() => {
  clearPartyServices();
  standIns.reset();
});

/** What a verb takes besides texts, without which it shows nothing. */
const MORE: Readonly<Record<string, PlainObject>> = {
  'nfc.read': { options: { description: WORDS } },
  'form.showpicker': { type: 'data', title: WORDS },
  'pay.addvalue': {
    mode: 'fixed',
    pricings: [{ sku: 'ten', unitPrice: 10, title: WORDS }],
    legal: { [WORDS]: 'https://a.test' },
  },
  'pay.preview': { totalPrice: 5 },
  'pay.request': { totalPrice: 5, options: { showItems: true } },
  'pay.requestpay': { totalPrice: 5 },
  'machine.pay': { machineId: 'm', machineType: 'vending', cardMasterIds: ['cafe'] },
};
const TEXTS = [
  'title',
  'subtitle',
  'message',
  'text',
  'description',
  'label',
  'placeholder',
  'body',
  'name',
  'success',
  'currency',
  'category',
  'plural',
];
const texts = Object.fromEntries(TEXTS.map((name) => [name, WORDS]));
const lists = { buttons: [texts], options: [texts] };
const position = [{ key: WORDS, label: WORDS, value: WORDS }];
const spot = { placeId: 'harbour', type: 'table', name: WORDS, position };
const data = {
  ...texts,
  ...lists,
  spot,
  items: [{ title: WORDS, unitPrice: 5, quantity: 1 }],
  applet: { uri: 'https://a.test', param: texts },
  payload: 'x',
};

/** "spot.name" is the name in a spot. */
const at = (path: string): PlainObject =>
  path.split('.').reduceRight<unknown>((value, name) => ({ [name]: value }), WORDS) as PlainObject;

async function runAll(asker: Asker): Promise<PlainObject> {
  for (const [object, build] of Object.entries(commandTable)) {
    const command = build();
    const described = await command.getSupportedActions();
    for (const action of Object.keys(command.handlers)) {
      verb = `${object}.${action}`;
      const usual = { ...data, ...MORE[verb] };
      const fields = described.find((one) => one.action === action)?.fields ?? [];
      // One by one: without its ids and codes most show nothing.
      const own = fields.filter(({ type }) => type === 'text').map(({ name }) => mergeObject(usual, at(name)));
      for (const given of [usual, ...own]) {
        await runCommand(command, action, given, { cardId: 'c1', asker }).catch(() => undefined);
      }
    }
  }
  return Object.fromEntries(spoken);
}

const speaking = (speaker: string, verbs: string) =>
  Object.fromEntries(
    verbs
      .trim()
      .split(/\s+/)
      .map((name) => [name, speaker]),
  );

it('by the name of the brand whose page speaks', async () => {
  const verbs = `
    engage.dialog engage.optionsdialog form.openinghours form.showpicker interact.bottommodal interact.dialog
    interact.inputdialog interact.notify interact.showloading interact.toast media.barcode media.scan nfc.read
    order.products pay.addvalue pay.preview pay.request pay.requestpay`;
  expect(await runAll({ page: 'cafe' })).toEqual(speaking('Café', verbs));
});

it.each(['link', 'code'] as const)(
  'by the %s that they came in, where anybody can have written them, and on sheets of the app’s own only bills and codes',
  async (open) => {
    const verbs = `
      engage.dialog engage.optionsdialog interact.bottommodal interact.dialog interact.toast media.barcode
      order.products pay.preview pay.request pay.requestpay`;
    expect(await runAll({ open })).toEqual(speaking(`A ${open} says this, not Orvik`, verbs));
  },
);
