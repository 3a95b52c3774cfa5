import { givenOffer } from '../testing/given';
import { resolveRedemptionConfig } from './redemptionConfig';

const NOW = new Date('2026-03-10T12:00:00Z');
const later = new Date(NOW.getTime() + 3_600_000);
const redemption = (more: object) => ({ redemption: { channels: [], ...more } });

const at = (authorize: string, scope = 'store') => ({
  canRedeem: true,
  reason: undefined,
  action: { authorize, scope },
});
const closed = (reason?: string) => ({ canRedeem: false, reason, action: undefined });

it.each([
  ['asks for nothing', {}, { ...at('none'), showCodeAfterRedeem: true, canShop: false, isVoucher: false }],
  ['only counts in the bag', redemption({ channels: ['orvik'] }), { ...closed(), canShop: true }],
  ['counts at the till, too', redemption({ channels: ['store', 'orvik'] }), { ...at('none'), canShop: true }],
  ['counts on the web', redemption({ channels: ['web'] }), at('none', 'online')],
  ['counts everywhere', redemption({ channels: ['store', 'online'] }), at('none', 'store-and-online')],
  ['asks for a tag', { options: { authorize: 'nfc', payment: true } }, { ...at('nfc'), isVoucher: true }],
  [
    'asks for a code, whatever is usual',
    { ...redemption({ authorize: 'scan' }), options: { authorize: 'nfc' } },
    at('scan'),
  ],
  ['asks for what only a newer app knows', redemption({ authorize: 'face' }), closed()],
  ['begins later', { startTime: later, shareModes: ['transfer'] }, { ...closed('upcoming'), canShare: true }],
  [
    'waits for its day',
    { state: 'pending', activeTime: later, shareModes: ['transfer'] },
    { ...closed('upcoming'), canShare: false },
  ],
  ['has none left', redemption({ limit: 1, remain: 0 }), { ...closed('no-remain'), canShare: false }],
  ['is used up', { state: 'redeemed', kind: 'voucher' }, { ...closed('terminal'), isVoucher: true }],
  ['is over', { endTime: new Date(NOW.getTime() - 1) }, closed('expired')],
  [
    'is being given away',
    { state: 'transferring', shareModes: ['transfer'] },
    { ...closed('transferring'), canShare: false },
  ],
  [
    'needs no code',
    { options: { skipCode: true, actions: { object: 'web' } } },
    { showCodeAfterRedeem: false, actions: [{ object: 'web' }] },
  ],
])('knows what can be done with an offer that %s', (_what, offer, expected) => {
  const config = { reason: undefined, action: undefined, ...resolveRedemptionConfig(givenOffer(offer), NOW) };
  expect(config).toMatchObject(expected);
});
