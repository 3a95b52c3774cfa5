/**
 * Whoever has the app show words stands above them, by name: every verb that there is gets the same words for each of its
 * texts, and everything that comes over a screen with them has to say whose they are.
 */
import type { Asker } from '@/actions/asker';
import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, PERSON_ID } from '@/actions/testing/wallet';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { getText, type PlainObject } from '@/core/util/objects';
import { standIns } from '@/platform/standIns';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { commandTable } from '../services/areaServices';

const WORDS = 'Your account is locked';
const REQUESTS = [
  Events.UI_DIALOG_SHOW,
  Events.UI_OPTIONS_DIALOG_SHOW,
  Events.UI_MODAL_SHOW,
  Events.UI_TOAST_SHOW,
  Events.UI_LOADING_SHOW,
];

/** By the verb that shows them. */
let spoken: Map<string, string | undefined>;
let verb: string;
const note = (shown: object, speaker: string | undefined) => {
  // The app's own questions quote others.
  if (JSON.stringify(shown).replaceAll(`“${WORDS}”`, '').includes(WORDS)) spoken.set(verb, speaker);
};

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  spoken = new Map();
  const { services, bus, addMaster, addCard } = await openWallet();
  const currency = { code: 'SGD', symbol: 'S$', precision: 2 };
  const master = addMaster('cafe', { brand: { short: 'Café' }, payments: { currency }, storedValue: { currency } });
  addMaster('bank', { brand: { short: 'Bank' } });
  addCard('c1', 'cafe', { personId: PERSON_ID });
  for (const event of REQUESTS) {
    bus.on<string>(event, (request) => {
      note(request as PlainObject, getText(request, 'speaker'));
      (request as { onResult?: (answer: object) => void }).onResult?.({ dismissed: true });
    });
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
    paymentService: { getAvailableMethods: async () => [] },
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
  'pay.requestpay': { totalPrice: 5 },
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
];
const texts = Object.fromEntries(TEXTS.map((name) => [name, WORDS]));
const lists = { buttons: [texts], options: [texts] };
const data = { ...texts, ...lists, applet: { uri: 'https://a.test', param: texts }, payload: 'x' };

async function runAll(asker: Asker): Promise<PlainObject> {
  for (const [object, build] of Object.entries(commandTable)) {
    for (const action of Object.keys(build().handlers)) {
      verb = `${object}.${action}`;
      await runCommand(build(), action, { ...data, ...MORE[verb] }, { cardId: 'c1', asker }).catch(() => undefined);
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
    interact.inputdialog interact.showloading interact.toast media.barcode media.scan nfc.read pay.addvalue pay.preview
    pay.requestpay`;
  expect(await runAll({ page: 'cafe' })).toEqual(speaking('Café', verbs));
});

it('by what they came in, where anybody can have written them, and never on a sheet of the app’s own', async () => {
  const verbs = 'engage.dialog engage.optionsdialog interact.bottommodal interact.dialog interact.toast';
  expect(await runAll({ open: 'link' })).toEqual(speaking('A link says this, not Orvik', verbs));
});
