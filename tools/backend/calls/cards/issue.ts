/** Makes the records that a programme gives its members: their card, and the gift for joining. */
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import type { Peer } from '../../call';
import { cardCredentials, widgetsWithKeys } from '../../cardTokens';
import { partOf, type Row } from '../../records';
import { DAY, worldId } from '../../world/ids';
import { memberNumber } from '../../world/numbers';
import { isDiscount, voucherRow } from '../../world/voucher';

const WELCOME_DAYS = 30;

const firstText = (list: unknown): string | undefined => (Array.isArray(list) && list[0] ? String(list[0]) : undefined);

/** The steps that a new card of the programme goes through. */
export function signupSteps(master: Row): string[] {
  const { steps } = partOf(partOf(master, 'flows'), 'signup');
  return Array.isArray(steps) ? steps.map(String) : ['register', 'done'];
}

export function issueCard(peer: Peer, personId: string, master: Row, more: PlainObject): Row {
  const id = generateId();
  const barcodeType = firstText(master.barcodeTypes) ?? 'QRCODE';
  const number = memberNumber(id, barcodeType, firstText(master.numberFormats));
  const issued = new Date().toISOString();
  const card = {
    masterId: master.id,
    personId,
    number,
    barcode: number,
    barcodeType,
    displayName: '',
    imageIndex: 0,
    preIssued: false,
    visible: true,
    state: 'active',
    startTime: issued,
    credentials: cardCredentials(id),
    widgets: widgetsWithKeys(id, master.widgets),
    flow: { steps: signupSteps(master), at: 0 },
    ...more,
    when: { issued, ...partOf(more, 'when') },
  };
  return peer.records.put({ ...card, id, _model: 'card' }, personId);
}

/** The same for the same card, however often it is asked for. */
export function issueWelcomeOffer(peer: Peer, master: Row, card: Row): Row[] {
  const { name, description, images, discount } = partOf(master, 'welcomeOffer');
  if (!name) return [];
  const id = worldId('welcome', card.id);
  const known = peer.records.find('offer', id);
  if (known) return [known.row];
  const now = Date.now();
  const row = voucherRow({
    id,
    masterId: worldId('offermaster', 'welcome', master.id),
    merchantId: String(master.merchantId),
    brand: String(partOf(master, 'brand').short),
    personId: String(card.personId),
    cardId: card.id,
    image: Array.isArray(images) ? String(images[0]?.url) : '',
    kind: 'voucher',
    title: String(name),
    description: String(description),
    issuedAt: now,
    startsAt: now,
    endsAt: now + WELCOME_DAYS * DAY,
    ...(isDiscount(discount) && { discount }),
  });
  // The invitation has told of it.
  const when = { ...partOf(row, 'when'), notified: new Date(now).toISOString() };
  return [peer.records.put({ ...row, when }, String(card.personId))];
}
