import { type Backend, startBackend } from '../server';
import { codes } from '../world/codes';
import { mobileOf, type PersonKey, personId } from '../world/people';
import { sharingsOf } from './cards/shares';

let backend: Backend;
beforeEach(async () => {
  backend = await startBackend();
});
afterEach(() => backend.close());

async function send(path: string, body: object, method = 'POST') {
  const headers = { authorization: `Bearer ${backend.signIn(personId('lina'))}` };
  const reply = await fetch(`${backend.url}/${path}`, { method, body: JSON.stringify(body), headers });
  return JSON.parse((await reply.text()).split('\n')[0] ?? '');
}

const till = (order: object) =>
  fetch(`${backend.url}/control`, { method: 'POST', body: JSON.stringify({ person: 'lina', ...order }) });

const offersOf = (person: PersonKey, title: string) =>
  backend.records.live('offer', personId(person)).filter((offer) => offer.title === title);

it('passes a ticket on, which its giver can take back until it was accepted', async () => {
  const title = 'The Long Tide';
  const id = offersOf('lina', title)[0]?.id;
  const recipients = [{ mobile: mobileOf('mira'), name: 'Mira' }];
  const give = () => send(`offers/${id}/shares`, { mode: 'transfer', recipients });
  const recall = ({ sync }: { sync: { sharings: { id: string }[] }[] }) =>
    send(`offers/${id}/shares/${sync[0]?.sharings.at(-1)?.id}`, {}, 'DELETE');

  const first = await give();
  expect(first).toMatchObject({ recipients: [{ shared: true }], sync: [{ state: 'transferring' }] });
  expect(offersOf('mira', title)).toMatchObject([{ state: 'active', sharer: { name: expect.any(String) } }]);
  // From the giver's other phone.
  expect(await give()).toMatchObject({ error: { code: 'share_already_have' } });
  expect(await recall(first)).toMatchObject({ sync: [{ state: 'active' }] });
  expect(offersOf('mira', title)).toEqual([]);

  const second = await give();
  await till({ till: 'look', person: 'mira', title });
  expect([offersOf('lina', title), offersOf('mira', title)]).toMatchObject([
    [{ state: 'transferred' }],
    [{ state: 'active' }],
  ]);
  expect(await recall(second)).toMatchObject({ error: { code: 'request_conflict' } });
});

it('gives back what was meant for somebody who is not with us', async () => {
  const [cake] = offersOf('lina', 'Cake for a friend');
  const { id } = sharingsOf(cake ?? {}).at(-1) ?? {};
  expect(await send(`offers/${cake?.id}/shares/${id}`, {}, 'DELETE')).toMatchObject({ sync: [{ state: 'active' }] });
});

it('takes no code but the brand’s own for one that lets an offer be used', async () => {
  const id = offersOf('lina', 'Cup from the bar')[0]?.id;
  const scanned = (till?: string) => {
    const through = till && { id: till, type: 'pos' };
    return send(`offers/${id}/redeem`, { at: Date.now(), count: 1, options: { through } });
  };
  for (const till of [undefined, '4006381333931', 'UMAROKU-BAR-1']) {
    expect(await scanned(till)).toMatchObject({ error: { code: 'offer_qualify_failed' } });
  }
  expect(await scanned(codes().bar.value)).toMatchObject({ sync: [{ state: 'redeemed' }] });
});

it('lets an offer that came early be used from its time on', async () => {
  const [early] = offersOf('lina', 'Happy hour');
  if (!early) throw new Error('Nothing came early');
  const use = () => send(`offers/${early.id}/redeem`, { at: Date.now(), count: 1 });
  expect(await use()).toHaveProperty('error');
  backend.records.put({ ...early, startTime: new Date(Date.now() - 1000).toISOString() }, personId('lina'));
  expect(await use()).toMatchObject({ sync: [{ state: 'redeemed' }] });
});

it('issues, uses up and withdraws offers at the till', async () => {
  await till({ till: 'issue', brand: 'morrowbean', title: 'A cup on us' });
  expect(offersOf('lina', 'A cup on us')).toMatchObject([{ state: 'active' }]);
  await till({ till: 'redeem', title: 'Three flat whites' });
  expect(offersOf('lina', 'Three flat whites')).toMatchObject([{ redemption: { remain: 2 } }]);
  await till({ till: 'withdraw', title: 'Iced coffee' });
  expect(offersOf('lina', 'Iced coffee')).toMatchObject([{ state: 'cancelled' }]);
});
