/** Receipts of orders, which arrive as messages. */
import { payment } from '@/core/i18n/tables/en/payment';
import { getText, objectsIn, type PlainObject } from '@/core/util/objects';
import { cents } from '../money';
import { partOf, type Records, type Row } from '../records';
import { webPage } from '../web/webPage';
import { DAY, iso, worldId } from './ids';
import { money, pageAddress, RECEIPT_STYLE, SHARED_FILES } from './messages';

type ReceiptLine = readonly [what: string, price: number];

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

interface Paid {
  readonly id: string;
  readonly personId: string;
  readonly methods?: readonly string[];
}

export function receiptRow(order: PlainObject, master: Row, { id, personId, methods = [] }: Paid): Row {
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
    orderId: id,
    methods,
    fulfillment: order.fulfillment,
  };
}

const METHOD_NAMES: Readonly<Record<string, string>> = payment.types;
export const methodName = (method: string): string => METHOD_NAMES[method] ?? method;

/** By the clock at the place. */
function timeAt(timeZone: unknown, style: Intl.DateTimeFormatOptions, from: unknown, to = from): string {
  const zone = typeof timeZone === 'string' ? timeZone : 'Asia/Singapore';
  const format = new Intl.DateTimeFormat('en-GB', { ...style, timeZone: zone });
  return format.formatRange(new Date(String(from)), new Date(String(to)));
}

const SLOT = { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' } as const;

/** What is to be found on it besides the goods; nothing of what isn't known. */
function factsOf({ fulfillment, methods, orderId }: PlainObject): [what: string, value: string][] {
  const { scheduled, destination } = partOf({ fulfillment }, 'fulfillment');
  const { minTime, maxTime } = partOf({ scheduled }, 'scheduled');
  const { timeZone } = partOf({ destination }, 'destination');
  const facts: [string, string][] = [
    ['When', minTime ? timeAt(timeZone, SLOT, minTime, maxTime ?? minTime) : ''],
    ['Paid with', Array.isArray(methods) ? methods.map(methodName).join(', ') : ''],
    ['Order', orderId ? String(orderId).slice(-6).toUpperCase() : ''],
  ];
  return facts.filter(([, value]) => value);
}

/** The page of a receipt's cover or body. Nothing for messages that are no receipts. */
export function receiptPage(records: Records, id: string, part: string): string | null {
  const row: PlainObject = records.find('message', id)?.row ?? {};
  if (!Array.isArray(row.lines)) return null;
  const lines: readonly ReceiptLine[] = row.lines;
  const facts = factsOf(row);
  const { timeZone } = partOf(partOf(row, 'fulfillment'), 'destination');
  return webPage(part === 'cover' ? 'receipt-cover' : 'receipt', {
    brand: getText(row, 'sender.name'),
    // The world's own ones are some hours old, which can be any hour of the day.
    date: timeAt(
      timeZone,
      { dateStyle: 'medium', timeStyle: row.orderId ? 'short' : undefined },
      getText(row, 'when.sent'),
    ),
    whereabouts: row.whereabouts,
    total: money(sumOf(lines)),
    count: lines.length,
    names: lines.map(([name]) => name).join('\n'),
    prices: lines.map(([, price]) => price.toFixed(2)).join('\n'),
    facts: facts.map(([what]) => what).join('\n'),
    values: facts.map(([, value]) => value).join('\n'),
  });
}
