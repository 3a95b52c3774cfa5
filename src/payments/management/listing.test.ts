import { expiryOf, listPhoneMethods, sortByRegionRelevance } from './listing';

it.each([
  ['2027-01-01', 'valid'],
  ['2027-03-15', 'soon'],
  ['2027-03-31T12:00', 'soon'],
  ['2027-04-01', 'expired'],
])('calls a card of March 2027 on %s %s', (date, expiry) => {
  expect(expiryOf(3, 2027, new Date(`${date.slice(0, 10)}T12:00`).getTime())).toBe(expiry);
});

it('puts first what pays here', () => {
  const items = [['JP'], ['MY'], ['SG'], []].map((countries) => ({ countries }));
  const sorted = sortByRegionRelevance(items, 'SG', ['SG', 'MY']);
  expect(sorted.map(({ countries }) => countries[0])).toEqual([undefined, 'SG', 'MY', 'JP']);
});

it('lists what the phone has, and the apps that it could have', async () => {
  const types = ['googlepay', 'alipay', 'grabpay', 'card'];
  const phone = {
    configured: types,
    supported: types,
    regions: ['SG'],
    isInstalled: async (type: string) => type === 'alipay',
  };
  const listed = await listPhoneMethods(phone);
  expect(listed.map(({ type, isMissing }) => [type, isMissing])).toEqual(
    expect.arrayContaining([
      ['googlepay', false],
      ['alipay', false],
      ['grabpay', true],
    ]),
  );
  expect(await listPhoneMethods({ ...phone, supported: [] })).toEqual([]);
});
