/** A stamp card as its holder gets it, and what happens to it when a till stamps it. */
import { objectsIn } from '@/core/util/objects';
import { partOf, type Row } from '../records';
import { DAY, iso, worldId } from './ids';
import { type Voucher, voucherRow } from './voucher';

interface StampLevel {
  name: string;
  stamps: number;
  /** In money. */
  value: number;
}

type Face =
  'id' | 'masterId' | 'merchantId' | 'brand' | 'personId' | 'cardId' | 'image' | 'description' | 'startsAt' | 'endsAt';

export interface StampCard extends Pick<Voucher, Face> {
  logo: string;
  name: string;
  /** For one stamp. */
  spend: number;
  levels: readonly StampLevel[];
}

/** Where a level's pictures stand: the large one, and the stamp. */
const [HERO, STAMP] = [0, 1];
const DAYS_TO_USE = 120;

export function stampCardRow({ image, logo, spend, levels, startsAt, endsAt, ...card }: StampCard): Row {
  return {
    ...card,
    _model: 'reward',
    startTime: iso(startsAt),
    endTime: iso(endsAt),
    logoImage: { url: logo },
    levels: levels.map(({ name, stamps, value }, index) => ({
      name,
      level: index + 1,
      description: `${stamps} stamps.`,
      terms: `One stamp for every S$${spend} spent. The voucher is for you alone.`,
      stamps: Array.from({ length: stamps }, () => ({ stamped: false, stampImageNdx: STAMP })),
      images: [{ url: image }, { url: logo }],
      imageNdx: HERO,
      discount: { name, kind: 'fixed', value },
      offerIds: [],
    })),
    transactions: [],
    options: { sharable: false },
    channels: ['store', 'orvik'],
    state: 'active',
    globalize: { default: 'en', t: {} },
    when: { issued: iso(startsAt), received: iso(startsAt) },
    qualifiers: { issuestamps: { totalPrice: { $gte: spend } } },
    visible: true,
  };
}

/** Of a full level, for the till: the app takes it off nothing by itself. */
function voucherOf(card: Row, level: Row, at: number): Row {
  const text = (name: string): string => String(card[name] ?? '');
  const [picture] = objectsIn(level.images);
  const title = String(level.name);
  const row = voucherRow({
    id: worldId('voucher', card.id, String(level.level)),
    masterId: worldId('vouchermaster', text('masterId'), String(level.level)),
    merchantId: text('merchantId'),
    brand: text('brand'),
    personId: text('personId'),
    cardId: text('cardId'),
    image: String(picture?.url ?? ''),
    kind: 'voucher',
    title,
    description: `For a full stamp card: ${text('name')}.`,
    issuedAt: at,
    startsAt: at,
    endsAt: at + DAYS_TO_USE * DAY,
    discount: { kind: 'fixed', value: Number(partOf(level, 'discount').value) },
  });
  return { ...row, redemption: { ...partOf(row, 'redemption'), channels: ['store'] }, shareModes: [] };
}

/** One on each next free place. A level that is full then gives its voucher. */
export function addStamp(card: Row, at: number): { card: Row; voucher?: Row } {
  const levels = objectsIn(card.levels) as Row[];
  const index = levels.findIndex(({ stamps }) => objectsIn(stamps).some(({ stamped }) => !stamped));
  const level = levels[index];
  if (!level) return { card };
  const stamps = objectsIn(level.stamps);
  const free = stamps.findIndex(({ stamped }) => !stamped);
  const issuedAt = iso(at);
  const isFull = free === stamps.length - 1;
  const voucher = isFull ? voucherOf(card, level, at) : undefined;
  const changed = {
    ...level,
    stamps: stamps.map((stamp, place) => (place === free ? { ...stamp, stamped: true, issuedAt } : stamp)),
    ...(voucher && { completedAt: issuedAt, offerIds: [voucher.id] }),
  };
  const transaction = {
    id: worldId('stamp', card.id, String(level.level), String(free)),
    type: 'issue',
    quantity: 1,
    level: level.level,
    createdAt: issuedAt,
  };
  return {
    card: {
      ...card,
      levels: levels.map((one, place) => (place === index ? changed : one)),
      transactions: [...objectsIn(card.transactions), transaction],
    },
    voucher,
  };
}
