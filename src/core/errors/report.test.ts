import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { type ErrorRecord, setErrorRecorder } from '@/core/log/logger';
import { AppError } from './appError';
import { emitError, logError } from './report';
import { errForApplet, errMessage } from './userMessage';

const TEXTS: Record<string, string> = { 'err.bag_locked': 'Bag is locked', 'err.unknown_generic': 'Try again' };
jest.mock('@/core/i18n/translate', () => {
  const textOf = (key: string) => TEXTS[key] ?? key;
  return { translate: textOf, translateFromData: textOf };
});

it.each([
  ['the text of a code', 'bag_locked', 'Bag is locked'],
  ['the text of an error', new AppError({ code: 'bag_locked' }), 'Bag is locked'],
  ['the common text for a code without one', 'bag_not_found', 'Try again'],
  ['the common text for anything else', 42, 'Try again'],
  [
    'the cause of what says nothing',
    { code: 'X', originalError: new AppError({ code: 'bag_locked' }) },
    'Bag is locked',
  ],
  ['what was written for them', { code: 'bag_locked', userMessage: 'Ask the shop' }, 'Ask the shop'],
])('a person reads %s', (_case, failure, text) => {
  expect(errMessage(failure)).toBe(text);
});

it('gives applet pages code and text of the same failure', () => {
  expect(errForApplet({ code: 'bag_locked' })).toEqual({ code: 'bag_locked', message: 'Bag is locked' });
});

it('announces a failure by its code', () => {
  const follower = jest.fn();
  const release = globalEventEmitter.on(Events.SYSTEM_ERROR, follower);
  emitError(new Error('no seat'), 'payment');
  expect(follower).toHaveBeenCalledWith({ feature: 'payment', reason: 'unknown_generic: no seat' });
  release();
});

it('keeps a logged failure with its code and context, unless it was to be expected', () => {
  const stored: ErrorRecord[] = [];
  setErrorRecorder(async (record) => stored.push(record));
  logError(new AppError({ code: 'network_offline' }));
  logError(new AppError({ code: 'bag_locked', details: { status: 423 } }), { bagId: 'b' });
  setErrorRecorder(null);
  expect(stored.map(({ data }) => data.diagnostics)).toEqual([
    { code: 'bag_locked', source: 'unknown', statusCode: 423, details: { status: 423 }, bagId: 'b' },
  ]);
});
