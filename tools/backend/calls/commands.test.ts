import { type Backend, startBackend } from '../server';
import { masterId } from '../world/cardMasters';
import { intentId } from '../world/commands';
import { worldId } from '../world/ids';
import { offerTemplateId } from '../world/offers';
import { cardId, type PersonKey, personId } from '../world/people';

let backend: Backend;
beforeEach(async () => {
  backend = await startBackend();
});
afterEach(() => backend.close());

async function send(path: string, body: object, person: PersonKey = 'noor') {
  const headers = { authorization: `Bearer ${backend.signIn(personId(person))}` };
  const reply = await fetch(`${backend.url}/${path}`, { method: 'POST', body: JSON.stringify(body), headers });
  return JSON.parse((await reply.text()).split('\n')[0] ?? '');
}

const waiting = () => backend.records.live('action', personId('noor')).map(({ id }) => id);

describe('a code', () => {
  it.each([
    ['hello', 'Hello'],
    ['disabled', 'action_disabled'],
    ['ended', 'action_has_expired'],
    ['early', 'action_not_start'],
    ['unknown', 'action_not_found'],
  ])('%s gives %s', async (name, expected) => {
    const { data, error } = await send(`actions/${intentId(name)}/intent`, {});
    expect(data?.title ?? error.code).toBe(expected);
  });

  it('that works once works for one person, who has the card', async () => {
    const scan = (person: PersonKey, o = 'first') =>
      send(`actions/${intentId('once')}/intent`, { data: { o } }, person);
    expect((await scan('noor')).error.code).toBe('card_is_required');
    for (const person of ['noor', 'mira'] as const) {
      const masterOfTea = { masterId: masterId('kettlewren'), state: 'active' };
      backend.records.put({ id: `tea of ${person}`, _model: 'card', ...masterOfTea }, personId(person));
    }
    expect(await scan('noor')).toMatchObject({ object: 'offer', action: 'request' });
    expect(await scan('noor')).toMatchObject({ object: 'offer' });
    expect((await scan('mira')).error.code).toBe('action_used');
    expect((await scan('mira', 'made up')).error.code).toBe('action_not_found');
  });
});

describe('an offer', () => {
  it('is redeemed as often as it may be, however often the call arrives, and ends the command to do so', async () => {
    const id = worldId('offer', 'noor', 'morrowbean', 'A cup on us');
    expect(waiting()).toContain(worldId('action', 'cup'));
    const at = Date.now() - 1000;
    const first = await send(`offers/${id}/redeem`, { at, count: 1 });
    expect(first.sync[0]).toMatchObject({ state: 'redeemed', redemption: { remain: 0 } });
    expect(await send(`offers/${id}/redeem`, { at, count: 1 })).toEqual(first);
    expect((await send(`offers/${id}/redeem`, { at: at + 1, count: 1 })).error.code).toBe('offer_was_redeemed');
    expect(waiting()).not.toContain(worldId('action', 'cup'));
  });

  it('is issued once for a request that is sent twice', async () => {
    const request = () =>
      send(`cardmasters/${masterId('ostrella')}/offers`, {
        cardId: cardId('noor', 'ostrella'),
        offerId: offerTemplateId('ostrella', 'Birthday slice'),
        quantity: 2,
      });
    const first = await request();
    expect(first.offerIds).toHaveLength(2);
    expect(await request()).toEqual(first);
  });
});

it('ends an invitation with its answer, for every device', async () => {
  const engageId = worldId('action', 'tea');
  const event = { id: 'e', object: 'engagement', action: 'declined', data: { context: { engageId } } };
  await send('sync/appevent', { objectsUp: [event], syncUntil: 0 });
  expect(waiting()).toHaveLength(6);
  expect(waiting()).not.toContain(engageId);
});
