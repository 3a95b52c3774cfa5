import { ACTION_VERBS, type ActionObject } from '@/actions/vocabulary';
import type { PlainObject } from '@/core/util/objects';
import { commandTable } from '../services/areaServices';

const classes = Object.entries(commandTable).map(([object, build]) => [object as ActionObject, build()] as const);

/** Verbs that no class carries out: they name engagements, or what only the server does. */
const NO_COMMANDS: Readonly<Partial<Record<ActionObject, readonly string[]>>> = {
  action: ['defer', 'deferimage'],
  bag: ['add', 'remove', 'update', 'checkout', 'validate'],
  engage: ['update.required', 'update.recommended', 'zarbo', 'applet', 'ticket'],
  message: ['update'],
  pay: ['pay', 'applepay', 'googlepay', 'alipay', 'select'],
};

it('has a class for every object, and a handler for every verb', () => {
  expect(classes.map(([object]) => object).sort()).toEqual(Object.keys(ACTION_VERBS).sort());
  for (const [object, command] of classes) {
    expect(command.object).toBe(object);
    const expected = Object.values(ACTION_VERBS[object]).filter((verb) => !NO_COMMANDS[object]?.includes(verb));
    expect([object, Object.keys(command.handlers).sort()]).toEqual([object, expected.sort()]);
  }
});

/** The others are for engagements of the app's own. */
const DESCRIBED: Readonly<Partial<Record<ActionObject, readonly string[]>>> = { engage: ['auth', 'dialog'] };

it('describes every verb that it carries out', async () => {
  for (const [object, command] of classes) {
    const described = (await command.getSupportedActions()).map(({ action }) => action);
    expect([object, described.sort()]).toEqual([object, DESCRIBED[object] ?? Object.keys(command.handlers).sort()]);
  }
});

const card = { id: 'c1', masterId: 'cafe' };
const MACHINE = { machineId: 'm', machineType: 'smartfridge', currency: 'SGD', cardMasterIds: ['cafe'] };

it.each<[name: string, data: PlainObject, found: readonly string[], context?: PlainObject]>([
  ['app.navto', { route: '' }, ['route: Route is required for navigation']],
  ['app.sync', {}, []],
  ['bag.additems', { items: [] }, ['items: items cannot be empty for bag.additems'], { card }],
  ['card.add', {}, ['general: One of masterId, cardMasterIds is required for card.add']],
  ['communicate.chat', {}, ['data: Either app or web configuration is required for chat action']],
  ['communicate.fax', {}, ['action: Unsupported communicate action: fax']],
  ['communicate.sms', { recipients: '1' }, ['data.recipients: Recipients array is required for sms action']],
  ['file.download', {}, ['data.url: url is required for download action']],
  ['file.download', { url: 'ftp://a.test' }, ['data.url: url must be a valid HTTP/HTTPS URL']],
  ['file.share', { fileName: 'a', url: 'u' }, []],
  ['form.showpicker', { type: '' }, ['type: Picker type is required']],
  ['interact.notify', { title: '' }, ['body: Notification body is required']],
  ['machine.pay', { ...MACHINE, cardMasterIds: [] }, ['data: Invalid machine pay data structure']],
  [
    'machine.pay',
    MACHINE,
    ['holdAmount: Hold amount is required for smart fridge', 'card: Card context is required for machine payment'],
  ],
  ['machine.pay', { ...MACHINE, holdAmount: '5' }, [], { card }],
  ['message.request', { masterId: 'm', cardId: 1, templateId: 't' }, ['cardId: Card ID is required']],
  ['nfc.write', { value: '' }, ['value: Value is required for write']],
  ['order.card', { pricingName: 'join' }, [], { card }],
  ['orvikcode.guess', {}, ['action: Unsupported action: guess']],
  ['pay.applepay', {}, ['action: Unsupported payment action: applepay']],
  ['pay.request', { amount: 5 }, ['card: Card context is required for payment processing']],
  ['pay.send', { amount: 0, toCardId: 'c2' }, ['amount: Amount must be greater than 0'], { card }],
  ['sync.model', {}, []],
  ['system.openapp', {}, ['param: param object is required (either at root level or in platform[OS].param)']],
  [
    'system.openapp',
    { param: { mode: [] } },
    ['param: param requires either uri string or mode array with app/browser URIs'],
  ],
  [
    'system.openapp',
    { platform: { android: { param: { uri: 'a:' } }, ios: { param: { uri: 'a:' } }, web: { param: { uri: 'a:' } } } },
    [],
  ],
  ['track.event', {}, ['name: Event name is required']],
  ['web.open', { param: {} }, ['param: uri is required']],
  ['web.open', { param: { url: 'u' } }, []],
])('finds what %s lacks with %j', async (name, data, found, context = {}) => {
  const [object = '', action = ''] = name.split('.');
  const command = classes.find(([known]) => known === object)?.[1];
  const verdict = await command?.validateCommand({ object, action, data }, context);
  expect(verdict?.errors.map(({ field, message }) => `${field}: ${message}`)).toEqual(found);
  expect(verdict?.isValid).toBe(found.length === 0);
});
