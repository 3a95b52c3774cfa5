/** Cards that take more money: any sum between two bounds, or what the brand sells. */
import { getText, type PlainObject } from '@/core/util/objects';
import type { ProgrammePart } from './programme';

const ANY = 'top-up';
const LEVELS = [
  { sku: `${ANY}-20`, unitPrice: 20 },
  { sku: `${ANY}-50`, title: 'S$50 to spend', unitPrice: 50, salePrice: { value: 45 } },
  { sku: `${ANY}-100`, unitPrice: 100 },
] as const;

const DATA: Readonly<Partial<Record<string, object>>> = {
  umaroku: { mode: 'custom', customPricing: { min: 10, max: 500, sku: ANY, title: 'Top-up' } },
  pixelyard: { mode: 'fixed', pricings: LEVELS, legal: { terms: 'https://pixelyard.example/terms' } },
};

const icon = { style: 'icon', props: { name: 'topup-outline' } };

export const topUps: ProgrammePart = (key) => {
  const data = DATA[key];
  const param = { object: 'pay', action: 'addvalue', data };
  return data ? { widgets: [{ kind: 'action', key: 'addvalue', label: 'Add money', icon, param }] } : {};
};

export const isTopUp = (item: PlainObject | undefined): boolean => (getText(item, 'sku') ?? '').startsWith(ANY);

/** What the card holds more: a sale takes nothing off that. */
export const worthOf = (item: PlainObject): number =>
  LEVELS.find(({ sku }) => sku === item.sku)?.unitPrice ?? Number(item.unitPrice);
