import { MerchantModel } from '@/data/records/places/merchant';
import { addressOf } from '@/platform/address';
import { type CardMaster, CardMasterModel } from '../records/cards/cardMaster';
import { openTestDatabase } from '../testing/testDatabase';
import { isOfBrand, isOfSomeBrand, isOnOwnSite, mayOpenFor } from './brandHosts';

const widget = (uri: string) => ({ key: 'menu', kind: 'web', param: { uri } });

it('knows whose a host is, by what programmes and merchants name', async () => {
  const database = await openTestDatabase();
  database.write(() => {
    const shared = widget('https://pages.test/menu');
    const article = { text: 'See <a href="https://friends.test/tea">friends</a>' };
    CardMasterModel.create(database, {
      ...{ id: 'tea', name: 'Tea', merchantId: 'teas' },
      widgets: [
        widget('https://www.tea.test/menu'),
        shared,
        widget('http://192.168.0.4/'),
        widget('https://pages.orvik.example/tea'),
        widget('https://pages.orvik.example:8443/tea'),
        { ...widget(''), param: article },
      ],
    });
    CardMasterModel.create(database, { id: 'iced', name: 'Iced tea', merchantId: 'teas' });
    CardMasterModel.create(database, { id: 'bank', name: 'Bank', merchantId: 'banks', widgets: [shared] });
    MerchantModel.create(database, { id: 'teas', urls: [{ type: 'shop', url: 'https://shop.test' }] });
  });
  const tea = { id: 'iced', merchantId: 'teas' };
  for (const [address, isTheirs] of [
    ['https://www.tea.test/orders', true],
    ['https://orders.tea.test/', true],
    ['https://shop.test/', true],
    ['http://www.tea.test/', false],
    ['https://eviltea.test/', false],
    ['https://tea.test.evil.test/', false],
    ['https://pages.test/', false],
    ['https://friends.test/', false],
    ['http://192.168.0.4/', false],
    ['https://pages.orvik.example/tea', false],
    ['https://pages.orvik.example:8443/tea', false],
    ['https://pages.orvik.example./tea', false],
    ['tel:123', false],
  ] as const) {
    expect([address, isOfBrand(addressOf(address), tea)]).toEqual([address, isTheirs]);
  }
  expect(isOfBrand(addressOf('https://www.tea.test/'), { id: 'bank', merchantId: 'banks' })).toBe(false);
  const pages = ['https://www.tea.test/', 'https://pages.test/evil', 'https://friends.test/', 'https://unknown.test/'];
  expect(pages.map((page) => isOfSomeBrand(addressOf(page)))).toEqual([true, true, false, false]);
  const pagesSite = addressOf('https://pages.test/');
  database.write(() => CardMasterModel.create(database, { id: 'bank', widgets: [] }));
  expect(isOfBrand(pagesSite, tea)).toBe(true);
});

it('takes a site below a brand’s own for the brand’s, unless another brand is there', async () => {
  const database = await openTestDatabase();
  database.write(() => {
    CardMasterModel.create(database, { id: 'tea', name: 'Tea', widgets: [widget('https://www.tea.test/menu')] });
    CardMasterModel.create(database, { id: 'bank', name: 'Bank', widgets: [widget('https://bank.tea.test/')] });
  });
  const tea = database.objectForPrimaryKey<CardMaster>('CardMaster', 'tea') ?? undefined;
  const pages = ['https://m.tea.test/menu', 'https://bank.tea.test/', 'https://eviltea.test/', 'http://m.tea.test/'];
  expect(pages.map((page) => isOnOwnSite(page, tea))).toEqual([true, false, false, false]);
  expect(pages.map((page) => mayOpenFor(tea, addressOf(page)))).toEqual([true, false, false, false]);
});
