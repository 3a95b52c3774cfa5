import { runCommand } from '@/actions/testing/runCommand';
import { openWallet } from '@/actions/testing/wallet';
import { ACTION_VERBS, type ActionObject } from '@/actions/vocabulary';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { commandTable } from '../services/areaServices';

const classes = Object.entries(commandTable).map(([object, build]) => [object as ActionObject, build()] as const);

/** Verbs that no class carries out: they name engagements, what only the server does, or nothing yet. */
const NO_COMMANDS: Readonly<Partial<Record<ActionObject, readonly string[]>>> = {
  action: ['defer', 'deferimage'],
  bag: ['add', 'remove', 'update', 'checkout', 'validate'],
  engage: ['update.required', 'update.recommended', 'zarbo', 'applet', 'ticket'],
  message: ['update'],
  pay: ['pay', 'applepay', 'googlepay', 'alipay', 'select'],
};

/** Of areas that are still to come. */
const COMING: readonly ActionObject[] = [
  'network',
  'offer',
  'place',
  'remote',
  'shop',
  'sync',
  'system',
  'track',
  'web',
];

it('has a class for every object, and a handler for every verb', () => {
  expect(classes.map(([object]) => object).sort()).toEqual(Object.keys(ACTION_VERBS).sort());
  for (const [object, command] of classes) {
    expect(command.object).toBe(object);
    const verbs = COMING.includes(object) ? [] : Object.values(ACTION_VERBS[object]);
    const expected = verbs.filter((verb) => !NO_COMMANDS[object]?.includes(verb));
    expect([object, Object.keys(command.handlers).sort()]).toEqual([object, expected.sort()]);
  }
});

it('tells people what the app can do nothing with yet', async () => {
  await globalI18nManager.init();
  setPartyServices((await openWallet()).services as unknown as PartyServices);
  const { success, uiActions } = await runCommand(commandTable.offer(), 'request');
  clearPartyServices();
  expect([success, uiActions]).toMatchObject([false, [{ type: 'dialog', payload: { title: 'Not available yet' } }]]);
});
