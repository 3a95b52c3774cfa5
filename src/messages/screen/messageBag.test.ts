import type { Message } from '@/data/records/message';
import { readBagPlan } from './messageBag';

const page = { body: { html: 'https://a.test/page.html' } };

it.each([
  { what: 'its own', row: { _localStates: '{"bag":{}}', _options: '{"bag":true}' }, bag: ['message-m', true] },
  { what: "its card's", row: { _options: '{"bag":true}' }, bag: ['default', false] },
  { what: "one of its card's", row: { _options: '{"bag":{"name":"gifts"}}' }, bag: ['gifts', false] },
  { what: 'one for whatever its page sells', row: page, bag: ['message-m', false] },
  { what: 'none without a page', row: {}, bag: undefined },
  { what: 'none without a card', row: { ...page, cardId: null }, bag: undefined },
])('fills $what', ({ row, bag }) => {
  const plan = readBagPlan({ id: 'm', cardId: 'c', ...row } as unknown as Message);
  expect(plan ? [plan.bagName, plan.isOwn] : undefined).toEqual(bag);
});
