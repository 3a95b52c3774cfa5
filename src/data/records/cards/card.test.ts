import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Stored } from '@/platform/database/types';
import { type Card, CardInstance, CardModel, CardQuery } from './card';

const OWNED = { personId: 'p1', masterId: 'm1' };
const past = new Date('2020-01-01T00:00:00Z');

it('stores a barcode as it was scanned, and clears it', async () => {
  const database = await openTestDatabase();
  const card = database.write(() => CardModel.create(database, { ...OWNED, barcode: 'https://a.example/Xy' }));
  expect(card.barcode).toBe('https://a.example/Xy');
  database.write(() => CardModel.update(database, card, { barcode: null }));
  expect(card.barcode).toBeNull();
});

it('fills what the server leaves empty and drops shares without a recipient', async () => {
  const database = await openTestDatabase();
  const card = database.write(() =>
    CardModel.create(database, {
      ...OWNED,
      state: null,
      when: null,
      widgets: null,
      sharings: [
        null,
        { recipient: null },
        { recipient: { name: 'Ada' }, sourceType: 'card', sourceId: 'c1', mode: 'invite', createdAt: past },
      ],
    }),
  );
  expect(card.toJSON()).toMatchObject({
    state: 'active',
    when: { issued: null, received: null },
    widgets: [],
    sharings: [{ recipient: { name: 'Ada', mobile: '' }, when: { accepted: null } }],
  });
});

it.each([
  [{ personId: 'default-person' }, 'personId'],
  [{ masterId: null }, 'masterId'],
  [{ barcodeType: 'PUNCHCARD' }, 'barcodeType'],
  [{ barcode: 'x'.repeat(4097) }, 'barcode'],
  [{ state: 'requires_action' }, 'state'],
])('refuses %j', (data, field) => {
  expect(CardModel.validate(data)).toMatchObject({ isValid: false, errors: [{ field, severity: 'error' }] });
});

it('judges a change by what it changes, and lets a negative balance pass with a warning', () => {
  expect(CardModel.validate({ barcodeType: 'qr_code', barcode: null })).toEqual({
    isValid: true,
    errors: [],
    warnings: [],
  });
  expect(CardModel.validate({ storedValue: { balance: -1 } })).toMatchObject({
    isValid: true,
    warnings: [{ field: 'storedValue.balance' }],
  });
});

it.each([
  { card: {}, effective: true, active: true, why: 'the person made it' },
  { card: { when: { issued: past } }, effective: false, active: true, why: 'the person has not heard of it' },
  { card: { when: { issued: past, notified: past } }, effective: true, active: true, why: 'the person was told' },
  { card: { when: { issued: past, paid: past } }, effective: true, active: true, why: 'it is paid for' },
  { card: { endTime: past }, effective: true, active: false, why: 'expired cards stay in the wallet' },
  { card: { hiddenAt: past }, effective: false, active: false, why: 'it is hidden' },
  { card: { state: 'revoked' }, effective: false, active: false, why: 'it was revoked' },
])('the wallet shows a card: $effective, because $why', async ({ card, effective, active }) => {
  const database = await openTestDatabase();
  database.write(() => CardModel.create(database, { ...OWNED, ...card }));
  const cards = database.objects<Card>('Card');
  expect(cards.filtered(CardQuery.effective)).toHaveLength(effective ? 1 : 0);
  expect(cards.filtered(CardQuery.active, new Date())).toHaveLength(active ? 1 : 0);
});

it('has no named condition that the database cannot read', async () => {
  const cards = (await openTestDatabase()).objects<Card>('Card');
  for (const condition of Object.values(CardQuery)) expect(cards.filtered(condition, new Date())).toHaveLength(0);
});

it.each([
  { flow: { steps: ['register', 'done'], at: 0 }, atStep: 'register', nextStep: 'done', atDone: false },
  { flow: { steps: ['register', 'done'], at: 1 }, atStep: 'done', nextStep: null, atDone: true },
  { flow: {}, atStep: 'done', nextStep: null, atDone: true },
  { flow: null, atStep: 'done', nextStep: 'done', atDone: true },
])('stands at $atStep with the flow $flow', async ({ flow, ...expected }) => {
  const database = await openTestDatabase();
  const card: Stored<Card> = database.write(() => CardModel.create(database, { ...OWNED, flow }));
  const { atStep, nextStep, atDone } = new CardInstance(card);
  expect({ atStep, nextStep, atDone }).toEqual(expected);
});

it('waits with a card that somebody has sent for the yes to it', async () => {
  const database = await openTestDatabase();
  const [sharer, flow] = [{ name: 'Ben' }, { steps: ['done'], at: 0 }];
  const card: Stored<Card> = database.write(() => CardModel.create(database, { ...OWNED, sharer, flow }));
  expect(new CardInstance(card).atStep).toBe('register');
  database.write(() => CardModel.update(database, card, { when: { accepted: past } }));
  expect(new CardInstance(card).atStep).toBe('done');
});
