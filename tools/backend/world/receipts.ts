/** Receipts of orders, which arrive as messages. */
import { getText, objectsIn, type PlainObject } from '@/core/util/objects';
import { partOf, type Records, type Row } from '../records';
import { DAY, iso, worldId } from './ids';
import { money, pageAddress, RECEIPT_STYLE, receiptText, SHARED_FILES } from './messages';

export function receiptRow(order: PlainObject, master: Row, { id, personId }: { id: string; personId: string }): Row {
  const messageId = worldId('receipt', id);
  const brand = partOf(master, 'brand');
  const sent = iso(Date.now());
  const lines = objectsIn(order.items).map(({ title, quantity, price }) => [`${quantity} × ${title}`, Number(price)]);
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
    // For its page; the app has no such field.
    lines,
  };
}

/** Nothing for messages that are no receipts. */
export function receiptPage(records: Records, id: string, part: string): string | null {
  const { sender, lines }: PlainObject = records.find('message', id)?.row ?? {};
  return Array.isArray(lines) ? receiptText(part, getText(sender, 'name') ?? '', lines) : null;
}
