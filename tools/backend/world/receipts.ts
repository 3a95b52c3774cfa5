/** Receipts of orders, which arrive as messages. */
import { getText, objectsIn, type PlainObject } from '@/core/util/objects';
import { cents } from '../money';
import { partOf, type Records, type Row } from '../records';
import { DAY, iso, worldId } from './ids';
import { money, pageAddress, RECEIPT_STYLE, type ReceiptLine, receiptText, SHARED_FILES } from './messages';

const FEES: Readonly<Record<string, string>> = { deliver: 'Delivery', dinein: 'Service' };
const WAYS: Readonly<Record<string, string>> = { deliver: 'Comes to', dinein: 'Comes to', pickup: 'Waits for you at' };

/** Orders name what is left to pay of a line. */
const fullPriceOf = (line: PlainObject): number =>
  Number(line.price ?? 0) + Number(partOf(line, 'discount').amount ?? 0);

const sumOf = (lines: readonly ReceiptLine[]): number => lines.reduce((sum, [, price]) => sum + price, 0);

/** All that the total is made of. */
function linesOf(order: PlainObject): ReceiptLine[] {
  const handling = partOf(order, 'fulfillment');
  const items = objectsIn(order.items).map(
    (item): ReceiptLine => [`${item.quantity} × ${item.title}`, fullPriceOf(item)],
  );
  const fees: ReceiptLine[] = [
    [FEES[String(handling.type)] ?? 'Handling', fullPriceOf(handling)],
    ['Tax', order.taxIncluded === false ? Number(order.totalTax) : 0],
  ];
  // Some is taken off the lines, some off all of them together.
  const saved = cents(sumOf([...items, ...fees]) - Number(order.totalPrice)) / 100;
  const more: ReceiptLine[] = [...fees, ['You save', -saved]];
  return [...items, ...more.filter(([, price]) => price !== 0)];
}

function whereaboutsOf(order: PlainObject): string {
  const { type, destination } = partOf(order, 'fulfillment');
  const place = getText(destination, 'name') || getText(destination, 'short');
  const way = WAYS[String(type)];
  return way && place ? `${way} ${place}` : '';
}

export function receiptRow(order: PlainObject, master: Row, { id, personId }: { id: string; personId: string }): Row {
  const messageId = worldId('receipt', id);
  const brand = partOf(master, 'brand');
  const sent = iso(Date.now());
  const page = (part: string) => ({
    html: pageAddress(messageId, part),
    resources: SHARED_FILES,
    param: RECEIPT_STYLE,
  });
  return {
    id: messageId,
    _model: 'message',
    templateId: worldId('template', 'receipt', master.id),
    subject: `Receipt: ${money(order.totalPrice)}`,
    kind: 'receipt',
    sender: { id: master.merchantId, name: brand.short },
    cover: page('cover'),
    body: page('body'),
    globalize: { default: 'en', t: {} },
    when: { sent, issued: sent, received: sent },
    tags: { system: [], category: [], keyword: [], user: [] },
    merchantId: master.merchantId,
    purgeTime: iso(Date.now() + 365 * DAY),
    visible: true,
    personId,
    cardId: order.cardId,
    // For its page; the app has no such fields.
    lines: linesOf(order),
    whereabouts: whereaboutsOf(order),
  };
}

/** Nothing for messages that are no receipts. */
export function receiptPage(records: Records, id: string, part: string): string | null {
  const { sender, lines, whereabouts }: PlainObject = records.find('message', id)?.row ?? {};
  return Array.isArray(lines) ? receiptText(part, getText(sender, 'name') ?? '', lines, String(whereabouts)) : null;
}
