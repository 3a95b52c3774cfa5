import { isObject, type PlainObject } from '@/core/util/objects';
import { partOf } from '../../records';
import { type Backend, startBackend } from '../../server';
import type { BrandKey } from '../../world/brands';
import { masterId } from '../../world/cardMasters';
import { worldId } from '../../world/ids';
import { cardId, mobileOf, type PersonKey, personId } from '../../world/people';

let backend: Backend;
beforeEach(async () => {
  backend = await startBackend();
});
afterEach(() => backend.close());

async function send(path: string, body: object, person: PersonKey = 'mira', method = 'POST') {
  const headers = { authorization: `Bearer ${backend.signIn(personId(person))}` };
  const reply = await fetch(`${backend.url}/${path}`, { method, body: JSON.stringify(body), headers });
  return reply.json();
}

const pricingOf = (brand: BrandKey, title: string): PlainObject => {
  const master = backend.records.find('cardmaster', masterId(brand))?.row ?? {};
  const { pricings } = partOf(master, 'commerce');
  return (Array.isArray(pricings) ? pricings : []).filter(isObject).find((pricing) => pricing.title === title) ?? {};
};

interface Purchase {
  id?: string;
  brand: BrandKey;
  title: string;
  unitPrice: number;
  quantity?: number;
  cardId?: string;
  payments?: object[];
  person?: PersonKey;
}

const buy = ({ brand, title, unitPrice, quantity = 1, payments = [], person = 'mira', ...more }: Purchase) => {
  const items = [{ sku: pricingOf(brand, title).sku, quantity, unitPrice }];
  const order = { id: `order of ${title}`, items, totalPrice: unitPrice * quantity, ...more };
  const about = { type: 'card', personId: personId(person), masterId: masterId(brand) };
  return send(`cardmasters/${masterId(brand)}/orders/pay`, { ...about, order, payments }, person);
};
const gifts = () =>
  backend.records.live('card', personId('mira')).filter((card) => card.masterId === masterId('pixelyard'));

it('sells gift cards at the price of the day, once for an order that arrives twice', async () => {
  const sale = { brand: 'pixelyard', title: 'S$100', unitPrice: 90, quantity: 2 } as const;
  const first = await buy(sale);
  expect(first).toMatchObject({
    payment: { intent: { id: expect.any(String), status: 'completed' } },
    sync: [{ step: 'done', storedValue: { balance: 100 }, imageIndex: 2 }, { step: 'done' }],
  });
  expect(await buy(sale)).toEqual(first);
  expect(gifts()).toHaveLength(3);
  expect((await buy({ ...sale, title: 'S$50', unitPrice: 5 })).error.code).toBe('item_not_found');
});

it('puts what was paid on a gift card that was sent to be paid', async () => {
  const sent = { id: 'sent', masterId: masterId('pixelyard'), flow: { steps: ['payment', 'done'], at: 0 } };
  backend.records.put({ ...sent, _model: 'card', personId: personId('mira') }, personId('mira'));
  const { sync } = await buy({ brand: 'pixelyard', title: 'S$100', unitPrice: 90, cardId: 'sent' });
  expect(sync).toMatchObject([{ id: 'sent', step: 'done', storedValue: { balance: 100 } }]);
});

it('lets a paid membership begin with its registration, and renews it from its end', async () => {
  const [joined] = (await buy({ brand: 'lanternhall', title: '1 Year', unitPrice: 60 })).sync;
  expect(joined).toMatchObject({ step: 'register', state: 'pending', when: { paid: expect.any(String) } });
  expect((await buy({ brand: 'lanternhall', title: '2 Years', unitPrice: 108 })).error.code).toBe('card_maximum_limit');
  const renewal = { brand: 'lanternhall', title: '2 Years', unitPrice: 108, cardId: joined.id } as const;
  expect((await buy(renewal)).error.code).toBe('card_not_qualify');
  const endTime = new Date(Date.now() + 9 * 86_400_000).toISOString();
  backend.records.put({ id: joined.id, _model: 'card', endTime }, personId('mira'));
  const more = await buy({ ...renewal, id: 'renewal' });
  const days = (Date.parse(more.sync[0].endTime) - Date.parse(endTime)) / 86_400_000;
  expect([more.sync[0].id, Math.round(days)]).toEqual([joined.id, 728]);
  // The second phone still shows the old end.
  expect((await buy({ ...renewal, id: 'once more' })).error.code).toBe('card_not_qualify');
});

it('takes the better card for the old one', async () => {
  backend.records.put(
    {
      id: 'friend',
      _model: 'card',
      masterId: masterId('lanternhall'),
      personId: personId('mira'),
      displayName: 'Mira',
    },
    personId('mira'),
  );
  const { sync } = await buy({ brand: 'lanternpatron', title: '1 Year', unitPrice: 480, cardId: 'friend' });
  expect(sync).toMatchObject([
    { masterId: masterId('lanternpatron'), displayName: 'Mira', step: 'done' },
    { id: 'friend', state: 'terminated' },
  ]);
});

it('holds a card’s part of the price while the rest is paid elsewhere, and gives it back with the order', async () => {
  const wallet = cardId('mira', 'pixelyard');
  const balance = () => partOf(backend.records.find('card', wallet)?.row ?? {}, 'storedValue').balance;
  const legs = (amount: number) => [{ method: 'storedvalue', cardId: wallet, amount }, { method: 'grabpay' }];
  const path = (step: string) => `cardmasters/${masterId('lanternhall')}/orders/${step}`;
  const open = await buy({ brand: 'lanternhall', title: '1 Year', unitPrice: 60, payments: legs(16.5) });
  expect([open.payment.intent.status, open.sync, balance()]).toEqual(['requires_action', [], 20]);
  const first = await send(path('commit'), { payment: open.payment });
  expect(first.sync).toMatchObject([{ state: 'pending' }, { id: wallet }]);
  expect(await send(path('commit'), { payment: open.payment })).toEqual(first);
  expect(balance()).toBe(20);
  expect((await send(path('cancel'), { payment: open.payment })).error.code).toBe('payment_invalid_state');

  const other = await buy({ brand: 'pedalisk', title: '1 Month', unitPrice: 12, payments: legs(1) });
  await send(path('cancel'), { payment: other.payment });
  expect((await send(path('commit'), { payment: other.payment })).error.code).toBe('payment_canceled');
  expect(balance()).toBe(20);

  const dear = { id: 'dear', brand: 'pedalisk', title: '1 Year', unitPrice: 89 } as const;
  const tooMuch = [{ method: 'storedvalue', cardId: wallet, amount: 89 }];
  expect((await buy({ ...dear, payments: tooMuch })).error.code).toBe('payment_insufficient_balance');
  expect((await buy(dear)).payment.intent.status).toBe('completed');
});

it('sells money on a card for no other card’s money, which could buy it back', async () => {
  const payments = [{ method: 'storedvalue', cardId: cardId('mira', 'pixelyard'), amount: 20 }];
  const sale: Purchase = { brand: 'pixelyard', title: 'S$20', unitPrice: 20, payments };
  expect((await buy(sale)).error.code).toBe('payment_type_unsupported');
});

it('passes a card on until its receiver has taken it', async () => {
  const id = cardId('mira', 'pixelyard');
  const give = () =>
    send(`cards/${id}/shares`, {
      mode: 'transfer',
      recipients: [{ mobile: mobileOf('kenji') }, { mobile: mobileOf('mira') }],
    });
  const first = await give();
  expect(first.recipients).toMatchObject([{ shared: true }, { shared: false, reason: { code: 'share_to_self' } }]);
  expect(first.sync[0].state).toBe('transferring');
  const cancel = () => send(`cards/${id}/shares/${first.sync[0].sharings[0].id}`, {}, 'mira', 'DELETE');
  expect((await cancel()).sync[0].state).toBe('active');
  const received = () =>
    backend.records.live('card', personId('kenji')).find((card) => card.masterId === masterId('pixelyard'));
  expect(received()).toBeUndefined();

  await give();
  await send(`cards/${received()?.id}/accept`, {}, 'kenji');
  expect(received()).toMatchObject({ state: 'active', storedValue: { balance: 36.5 } });
  expect(backend.records.find('card', id)?.row.state).toBe('transferred');
});

it('gives the money of a cancelled order back to where its card has gone', async () => {
  const id = cardId('mira', 'pixelyard');
  const payments = [{ method: 'storedvalue', cardId: id, amount: 16.5 }, { method: 'grabpay' }];
  const { payment } = await buy({ brand: 'lanternhall', title: '1 Year', unitPrice: 60, payments });
  await send(`cards/${id}/shares`, { mode: 'transfer', recipients: [{ mobile: mobileOf('kenji') }] });
  const received = () =>
    backend.records.live('card', personId('kenji')).find((card) => card.masterId === masterId('pixelyard'));
  await send(`cards/${received()?.id}/accept`, {}, 'kenji');
  expect(received()).toMatchObject({ storedValue: { balance: 20 } });
  await send(`cardmasters/${masterId('lanternhall')}/orders/cancel`, { payment });
  expect(received()).toMatchObject({ personId: personId('kenji'), storedValue: { balance: 36.5 } });
  expect(backend.records.find('card', id)?.row).toMatchObject({ storedValue: { balance: 0 } });
});

it('begins with a gift on its way that its receiver can accept', async () => {
  await send(`cards/${cardId('noor', 'pixelyard')}/accept`, {}, 'noor');
  expect(backend.records.find('card', worldId('card', 'priya', 'pixelyard'))?.row.state).toBe('transferred');
});
