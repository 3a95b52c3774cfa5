import { asWritten, type CommandData, numberIn, recordsIn, textIn } from '@/actions/command/data';

/** What an action wants to have ordered or paid, line by line. */
export const readItems = (data: CommandData) =>
  recordsIn(data, 'items').map((item) => ({
    ...asWritten(item),
    quantity: numberIn(item, 'quantity'),
    unitPrice: numberIn(item, 'unitPrice'),
    price: numberIn(item, 'price'),
    title: textIn(item, 'title') ?? '',
  }));
