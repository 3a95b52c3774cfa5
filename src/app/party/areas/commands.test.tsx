import { ACTION_VERBS, type ActionObject } from '@/actions/vocabulary';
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
