import type { PlainObject } from '@/core/util/objects';
import type { Asker } from '../asker';
import { ActionService } from '../service/actionService';
import { commandsOf } from '../testing/commands';
import { openWallet } from '../testing/wallet';
import type { CommandResult } from '../types';
import { type CommandHandler, type Verb, verbOn, verbToward } from './verb';

const CODE: Asker = { open: 'code' };
const PAGE: Asker = { page: 'cafe' };

async function tell(
  name: string,
  asker: Asker,
  answer: Partial<CommandResult>,
  make?: (handle: CommandHandler) => Verb,
): Promise<CommandResult> {
  const { services, bus: eventEmitter, addMaster } = await openWallet();
  addMaster('cafe');
  const commands = commandsOf({ [name]: () => ({ success: true, ...answer }) }, services, make);
  const actions = new ActionService({ eventEmitter, commands, servicesOf: () => services } as never);
  const [object, action] = name.split('.');
  const { success, data, value, error } = await actions.execute({ object, action, data: {}, context: { asker } });
  actions.dispose();
  return { success, data, value, error };
}

it.each<[what: string, name: string, Asker, given: PlainObject, told: PlainObject]>([
  [
    'what the person has chosen',
    'interact.dialog',
    CODE,
    { data: { buttonIndex: 0, cardId: 'c' }, value: 'Yes' },
    { data: { buttonIndex: 0 }, value: 'Yes' },
  ],
  [
    'the text of a tag, and not which one it is',
    'nfc.read',
    PAGE,
    { data: { tag: { id: '04a2', records: ['Hi'] } }, value: 'Hi' },
    { data: { tag: { records: ['Hi'] } }, value: 'Hi' },
  ],
  [
    'a scanned code, and not what the server has behind it',
    'media.scan',
    PAGE,
    { data: { number: '1', decoded: { payload: {} } }, value: '1' },
    { data: { number: '1' }, value: '1' },
  ],
  [
    'nothing of a photo that a code has asked for',
    'media.takephoto',
    CODE,
    { data: { assets: [{ base64: 'x' }] }, value: 'x' },
    { data: {} },
  ],
  [
    'that it is paid, and not by what',
    'pay.request',
    PAGE,
    { data: { status: 'completed', results: [{ last4: '4242' }], order: { id: 'o', personId: 'p' } } },
    { data: { status: 'completed', order: { id: 'o' } } },
  ],
  [
    'whether there is a network, and not which',
    'network.info',
    PAGE,
    { data: { isConnected: true, ssid: 'Home' } },
    { data: { isConnected: true } },
  ],
  ['nothing of the brand’s own records', 'offer.request', CODE, { data: { offerIds: ['o'] } }, { data: {} }],
  [
    'chains that a step still waits',
    'offer.request',
    CODE,
    { data: { deferred: true, masterId: 'm' } },
    { data: { deferred: true } },
  ],
])('tells others %s', async (_what, name, asker, given, told) => {
  expect(await tell(name, asker, given)).toEqual({ success: true, ...told });
  expect(await tell(name, {}, given)).toEqual({ success: true, ...given });
});

it.each([
  ['card.clockin', CODE, undefined],
  ['nfc.write', PAGE, (handle: CommandHandler) => verbToward(() => ({ masterId: 'bank' }), handle)],
] as const)('is closed to those who have to be asked, for a verb without a question: %s', async (name, asker, make) => {
  expect(await tell(name, asker, {}, make)).toMatchObject({ success: false, error: { code: 'no_permission' } });
});

it.each([
  ['a button of its own', 'bag.open', { ...PAGE, isKept: true }, true],
  ['one, where links may not', 'bag.clear', { ...PAGE, isKept: true }, false],
  ['its page', 'bag.open', PAGE, false],
  ['one that a link has pressed, on its page', 'bag.open', { ...PAGE, isKept: true, open: 'link' }, false],
] as const)("lets a brand reach another brand's card as links do, by %s", async (_by, name, asker, isReached) => {
  const onTheirs = (handle: CommandHandler) => verbOn(() => ({ masterId: 'bank' }), handle);
  const told = await tell(name, asker, { data: { number: '1' } }, onTheirs);
  // Nobody reads that links can't do it, or that a code is to be scanned: it was a button.
  const message = "Pages cannot do this on other brands' cards";
  expect(told).toMatchObject(isReached ? { success: true, data: {} } : { error: { code: 'no_permission', message } });
  expect(JSON.stringify(told)).not.toContain('number');
});
