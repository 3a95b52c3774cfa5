import { sealed } from '../command/data';
import type { ActionContext, ResolvedActionContext } from '../types';
import { buildLatchEntryId, djb2 } from './latchEntryId';

it('shortens texts as it always has', () => {
  expect(['abc', ''].map(djb2)).toEqual(['3772q3', '45h']);
});

it('names equal actions in equal places alike, and no others', () => {
  const command = { object: 'offer', action: 'request', data: sealed({}) };
  expect(buildLatchEntryId(command)).toBe(`offer.request:data:${djb2('{}')}`);
  expect(buildLatchEntryId({ ...command, id: 'stored' }, {})).toBe('offer.request:stored');
  const at = (context?: ActionContext, known?: object) =>
    buildLatchEntryId({ ...command, context }, known as ResolvedActionContext);
  expect(at({ cardId: 'c' }, { spot: { id: 's' } })).toBe(at({ cardId: 'c' }, { spot: { id: 's' } }));
  const names = [at(), at({ cardId: 'c' }), at({ placeId: 'c' }), at({}, { card: { id: 'c' } })];
  expect(new Set(names).size).toBe(names.length);
});
