import { globalI18nManager } from '@/core/i18n/manager';
import { translate, translateFromData } from '@/core/i18n/translate';
import { humanizeDurationMinutes } from '@/core/time/durationText';
import type { PlainObject } from '@/core/util/objects';
import { formatCountdown } from '../summary/checkoutPeriod';
import { formatDuration, formatOptionsAndBundles, formatPrice, translateFeeLabel } from '../texts';
import { buildAddon, buildAddonDefaults, enrichAddonForm } from './addon';
import { getReceiptFormatLabel, isValidTaiwanReceipt } from './receipt';
import { buildUpsellRows } from './upsell';

beforeAll(() => globalI18nManager.init());

const WRAP = { variantId: '7', title: 'Wrapping', unitPrice: 2, targetSelection: 'each' };
const CARD = { variantId: 'card', title: 'A card', unitPrice: 1.5 };
const form = {
  view: {
    elements: [
      { name: 'extras', type: 'quantityList', inputConfigs: { quantityListConfig: { items: [7, 'card'] } } },
      { name: 'words', type: 'text' },
    ],
  },
};

it('makes of an answer what the bag keeps, and of that the same answer', () => {
  const answer = {
    extras: [
      { option: '7', quantity: 1 },
      { option: 'card', quantity: 2 },
      { option: 'other', quantity: 1 },
    ],
    words: ' Dear Ana ',
  };
  const addon = buildAddon(answer, form, [WRAP, CARD], 3);
  const properties = [{ name: 'note', value: 'Dear Ana' }];
  expect(addon).toMatchObject({
    price: 9,
    items: [
      { quantity: 3, price: 6, properties },
      { quantity: 2, price: 3, properties },
    ],
  });
  expect(buildAddonDefaults(addon ?? undefined, form)).toEqual({
    extras: [
      { option: '7', quantity: 3 },
      { option: 'card', quantity: 2 },
    ],
    words: 'Dear Ana',
  });
  expect(buildAddon({ extras: [] }, form, [WRAP, CARD], 3)).toBeNull();
});

it('says in the form what the things are', () => {
  const [extras] = enrichAddonForm(form, [CARD], (price) => `$${price}`).view?.elements ?? [];
  expect(extras).toMatchObject({
    inputConfigs: { quantityListConfig: { options: [{ label: 'A card', value: 'card', tip: '+$1.5' }] } },
  });
});

const offer = (offerId: string, more: PlainObject = {}) => ({ offerId, name: offerId, spend: 5, ...more });
const DELIVERY = offer('way', { name: '', discount: { kind: 'percentage', value: 1, targetType: 'shipping' } });
it.each([
  [
    'the next stamp, and a reward that is near',
    {
      stamp: { level: 1, earned: 3, remain: 2, spend: 4.5 },
      nextRewardLevel: { spend: 14.5, offer: { name: 'Bowl' } },
    },
    ['stamp 4.5', 'reward 14.5 Bowl'],
  ],
  [
    'two discounts, and any delivery',
    { offers: [offer('a'), offer('b'), offer('c'), DELIVERY] },
    ['offer 5 a', 'offer 5 b', 'offer 5 Free delivery'],
  ],
  [
    'delivery alone beside what is earned',
    {
      offers: [offer('a'), DELIVERY],
      qualified: [
        { rewardId: 'r', level: 1 },
        { rewardId: 'r', level: 2, name: 'Tea' },
      ],
    },
    ['offer 5 Free delivery', 'earned a reward', 'earned Tea'],
  ],
  ['nothing', null, []],
])('tells what little is missing to %s', (_, data, expected) => {
  const rows = buildUpsellRows(data, translate).map((row) =>
    [row.kind, 'spend' in row && row.spend, 'name' in row && row.name].filter(Boolean).join(' '),
  );
  expect(rows).toEqual(expected);
});

it.each([
  ['/AB12+.-', 'form.mobileBarcode', true],
  ['/AB12+.-Z', 'form.mobileBarcode', false],
  ['12345678', 'form.taxid', true],
  ['a112345678901234', 'form.individualDigitalCert', true],
  ['1112345678901234', 'form.mobileBarcode', false],
  ['ana@mail.example', 'form.email', true],
])('knows what is written on a receipt: %s', (taxId, label, isValid) => {
  expect([getReceiptFormatLabel(taxId), isValidTaiwanReceipt(taxId)]).toEqual([label, isValid]);
});

it('puts choices, times and fees into few words', () => {
  const options = [
    {
      values: [
        { id: 1, title: 'Large', selected: true },
        { id: 2, title: 'Small', selected: false, quantity: 1 },
      ],
    },
    {
      values: [
        { name: 'Oat', selected: true, quantity: 2 },
        { name: 'Vanilla', selected: true },
      ],
    },
    { value: 'No ice' },
  ];
  const bundles = [
    { values: [{ title: 'Burger', selected: true, options: [{ values: [{ name: 'No onion', selected: true }] }] }] },
  ];
  expect(formatOptionsAndBundles(options, bundles)).toBe('Large, 2 x Oat, 1 x Vanilla, No ice, Burger (No onion)');
  expect([45, 60, 125].map((minutes) => humanizeDurationMinutes(minutes, translate))).toEqual([
    '45 minutes',
    '1 hour',
    '2 hours 5 minutes',
  ]);
  const durations = [{ value: 1, unit: 'Hours' }, { value: 2, unit: 'DAY' }, { value: 3, unit: 'Weeks' }, { value: 5 }];
  expect(durations.map((duration) => formatDuration(duration, translate))).toEqual(['1 hour', '2 days', '3 Weeks', '']);
  expect([formatPrice(1234.5, 'USD'), formatPrice(5, { code: 'JPY' }), formatPrice(3, 'money')]).toEqual([
    ...['$1,234.50', '¥5'],
    '3 money',
  ]);
  expect(['Service Fee', 'Delivery Fee', 'Cloud'].map((label) => translateFeeLabel(translateFromData, label))).toEqual([
    'Service',
    'Delivery Fee',
    'Cloud',
  ]);
  expect([3_723_000, 86_400_000, -5].map(formatCountdown)).toEqual(['01:02:03', '24:00:00', '00:00:00']);
});
