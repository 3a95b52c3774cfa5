import { givenOffer } from '../testing/given';
import { resolveRedemptionConfig } from './redemptionConfig';

const NOW = new Date('2026-03-10T12:00:00Z');
const later = new Date(NOW.getTime() + 3_600_000);
const redemption = (more: object) => ({ redemption: { channels: [], ...more } });

it.each([
  ['asks for nothing', {}, { authorize: 'none', showsCode: true, canShop: false }],
  ['only counts in the bag', redemption({ channels: ['orvik'] }), { authorize: undefined, canShop: true }],
  ['counts at the till, too', redemption({ channels: ['store', 'orvik'] }), { authorize: 'none', canShop: true }],
  ['asks for a tag', { options: { authorize: 'nfc' } }, { authorize: 'nfc' }],
  [
    'asks for a code, whatever is usual',
    { ...redemption({ authorize: 'scan' }), options: { authorize: 'nfc' } },
    { authorize: 'scan' },
  ],
  ['asks for what only a newer app knows', redemption({ authorize: 'face' }), { authorize: undefined }],
  ['begins later', { startTime: later, shareModes: ['transfer'] }, { authorize: undefined, canShare: true }],
  ['waits for its day', { state: 'pending', activeTime: later, shareModes: ['transfer'] }, { canShare: false }],
  ['is used up', redemption({ limit: 1, remain: 0 }), { authorize: undefined, canShare: false }],
  [
    'is being given away',
    { state: 'transferring', shareModes: ['transfer'] },
    { authorize: undefined, canShare: false },
  ],
  [
    'needs no code',
    { options: { skipCode: true, actions: { object: 'web' } } },
    { showsCode: false, actions: [{ object: 'web' }] },
  ],
])('knows what can be done with an offer that %s', (_what, offer, expected) => {
  expect({ authorize: undefined, ...resolveRedemptionConfig(givenOffer(offer), NOW) }).toMatchObject(expected);
});
