import { MerchantModel } from '@/data/records/places/merchant';
import { addressOf } from '@/platform/address';
import { CardMasterModel } from '../records/cards/cardMaster';
import { openTestDatabase } from '../testing/testDatabase';
import { isBesideBrand, isOfBrand, isOfOtherBrand, isOfSomeBrand } from './brandHosts';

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
    ['tel:123', false],
  ] as const) {
    expect([address, isOfBrand(addressOf(address), tea)]).toEqual([address, isTheirs]);
  }
  expect(isOfBrand(addressOf('https://www.tea.test/'), { id: 'bank', merchantId: 'banks' })).toBe(false);
});

it('tells the pages of brands apart that share a host', async () => {
  const database = await openTestDatabase();
  database.write(() => {
    const widgets = [widget('https://shops.test/tea/menu?table={{spot.id}}'), widget('https://tea.test/')];
    CardMasterModel.create(database, { id: 'tea', name: 'Tea', merchantId: 'teas', widgets });
    const ofBank = [widget('https://shops.test/bank'), widget('https://shops.test/')];
    CardMasterModel.create(database, { id: 'bank', name: 'Bank', merchantId: 'banks', widgets: ofBank });
  });
  const tea = { id: 'tea', merchantId: 'teas' };
  const [ofBank, ofNobody] = ['https://shops.test/bank/x', 'https://shops.test/accounts/1'].map(addressOf);
  expect([ofBank, ofNobody].map((page) => page && isOfOtherBrand(page, tea))).toEqual([true, false]);
  for (const [address, isOthers] of [
    ['https://shops.test/tea/menu', false],
    ['https://shops.test/tea/order', false],
    ['https://tea.test/anything', false],
    ['https://unknown.test/', false],
    ['https://shops.test/bank/accounts', true],
    ['https://shops.test/tea/../bank', true],
    ['https://shops.test/tea/..%2Fbank', true],
    ['https://shops.test/teas', true],
    ['https://shops.test/', true],
  ] as const) {
    const found = isBesideBrand(addressOf(address), tea);
    expect([address, found]).toEqual([address, isOthers]);
  }
  for (const [address, isSomebodys] of [
    ['https://tea.test/anything', true],
    ['https://shops.test/bank/accounts', true],
    ['https://shops.test/evil', false],
    ['https://unknown.test/', false],
  ] as const) {
    expect([address, isOfSomeBrand(addressOf(address))]).toEqual([address, isSomebodys]);
  }
});
