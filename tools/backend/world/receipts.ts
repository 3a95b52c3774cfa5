/** Receipts of orders, which arrive as messages. */
import { objectsIn, type PlainObject } from '@/core/util/objects';
import { WORLD_ORIGIN } from '../http/origin';
import { partOf, type Records, type Row } from '../records';
import { DAY, iso, worldId } from './ids';
import { textPage } from './page';

const money = (amount: unknown): string => `S$ ${Number(amount).toFixed(2)}`;

export function receiptRow(order: PlainObject, master: Row, { id, personId }: { id: string; personId: string }): Row {
  const messageId = worldId('receipt', id);
  const brand = partOf(master, 'brand');
  const sent = iso(Date.now());
  const lines = objectsIn(order.items).map(({ title, quantity, price }) => `${quantity} × ${title}: ${money(price)}`);
  const page = (part: string) => ({
    html: `${WORLD_ORIGIN}/pages/${messageId}/${part}.html`,
    resources: [],
    param: {},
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
    // For its page; the app has no such field.
    lines: [...lines, `Total: ${money(order.totalPrice)}`],
  };
}

/** Nothing for messages that are no receipts. */
export function receiptPage(records: Records, id: string): string | null {
  const { subject, lines }: PlainObject = records.find('message', id)?.row ?? {};
  if (!Array.isArray(lines)) return null;
  const content = lines.map((line) => `<p>${line}</p>`).join('');
  return textPage(String(subject), `<main><h1>${subject}</h1>${content}</main>`);
}
