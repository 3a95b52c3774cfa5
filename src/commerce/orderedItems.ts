import { numberIn, recordsIn } from '@/actions/command/data';
import { getText, type PlainObject } from '@/core/util/objects';

const NUMBERS = ['quantity', 'unitPrice', 'price'] as const;

/** What an action wants to have ordered or paid, line by line. */
export const readItems = (data: PlainObject) =>
  recordsIn(data, 'items').map((item) => {
    const { quantity: _quantity, unitPrice: _unitPrice, price: _price, ...others } = item;
    const numbers = NUMBERS.flatMap((name) => {
      const value = numberIn(item, name);
      return value === undefined ? [] : [[name, value]];
    });
    const told: Partial<Record<(typeof NUMBERS)[number], number>> = Object.fromEntries(numbers);
    return { ...others, ...told, title: getText(item, 'title') ?? '' };
  });
