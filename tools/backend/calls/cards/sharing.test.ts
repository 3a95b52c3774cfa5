import type { PlainObject } from '@/core/util/objects';
import { type Backend, startBackend } from '../../server';
import { cardId, mobileOf, type PersonKey, personId } from '../../world/people';

let backend: Backend;
beforeEach(async () => {
  backend = await startBackend();
});
afterEach(() => backend.close());

async function send(person: PersonKey, path: string, body: object = {}, method = 'POST'): Promise<PlainObject> {
  const headers = { authorization: `Bearer ${backend.signIn(personId(person))}` };
  const reply = await fetch(`${backend.url}/${path}`, { method, body: JSON.stringify(body), headers });
  return JSON.parse((await reply.text()) || '{}');
}
const leave = (person: PersonKey) => send(person, 'accounts/me', {}, 'DELETE');
const cardOf = (person: PersonKey, brand: Parameters<typeof cardId>[1]) =>
  backend.records.find('card', cardId(person, brand))?.row;

it('tells the phone of a friend, who hears of the card before it stands in the wallet', async () => {
  const phone = {
    id: 'phone',
    _model: 'installation',
    personId: personId('emil'),
    tokens: { fcm: { token: 'emils' } },
  };
  backend.records.put(phone, personId('emil'));
  const deliver = jest.spyOn(backend.sockets, 'deliver');
  const recipients = [{ mobile: mobileOf('emil'), name: 'Emil' }];
  await send('mira', `cards/${cardId('mira', 'morrowbean')}/shares`, { mode: 'invite', recipients });
  const [card] = backend.records.live('card', personId('emil')).filter(({ sharer }) => sharer);
  expect(card).toMatchObject({ state: 'active', when: { issued: expect.any(String) }, sharer: { name: 'Mira Tan' } });
  expect(card?.when).not.toHaveProperty('notified');
  expect(deliver).toHaveBeenCalledWith('/push/emils', expect.stringContaining(String(card?.id)));
});

it.each([
  ['a friend has by now', { state: 'transferred' }],
  ['was deleted on another phone', { deletedAt: new Date().toISOString() }],
  ['has yet to be accepted', { sharer: { sharingId: 'gift' }, when: {} }],
])('gives nobody the money of a card that %s', async (_why, row) => {
  backend.records.put({ id: cardId('mira', 'pixelyard'), _model: 'card', ...row }, null);
  const recipients = [{ mobile: mobileOf('emil'), name: 'Emil' }];
  const answer = await send('mira', `cards/${cardId('mira', 'pixelyard')}/shares`, { mode: 'transfer', recipients });
  expect(answer).toHaveProperty('error');
  expect(backend.records.live('card', personId('emil')).filter(({ sharer }) => sharer)).toEqual([]);
});

it('ends what is under way with whoever deletes the account', async () => {
  await leave('noor');
  expect(cardOf('priya', 'pixelyard')).toMatchObject({
    state: 'active',
    sharings: [{ when: { declined: expect.any(String) } }],
  });
});

it('leaves a friend nothing to accept when the giver is gone', async () => {
  await leave('kenji');
  const invitation = cardId('noor', 'umaroku');
  expect(cardOf('noor', 'umaroku')?.deletedAt).toBeTruthy();
  expect(await send('noor', `cards/${invitation}/accept`)).toMatchObject({ error: { code: 'share_not_found' } });
});
