/** The chosen way in a few lines. */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import type { Translate, TranslateFromData } from '@/core/i18n/translate';
import { formatCurrencyDisplay } from '@/core/money/money';
import { formatMobileNumber } from '@/core/phone/digits';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { formatDateTime } from '@/core/time/formatDateTime';
import { getHumanePeriod } from '@/core/time/humanePeriod';
import { convertToTimezone } from '@/core/time/timeZone';
import { getText } from '@/core/util/objects';
import type { Bag } from '../bag';
import { resolveFeeConfig } from '../bag/fees';
import type { BagFulfillment, Position } from '../bagRecord';
import { translateFeeLabel } from '../bagScreen/texts';
import { FulfillmentType } from '../vocabulary';
import { getFulfillmentLabelKey, pickupTypeOf } from './types';

interface FulfillmentSummary {
  readonly title: string;
  readonly subtitle?: string;
  readonly lines: ReadonlyArray<string | undefined>;
  /** The recipient's number. */
  readonly contact?: string;
  /** What the person has said to whoever prepares it, or brings it. */
  readonly note?: string;
  /** What they may still say. */
  readonly invitation?: string;
  readonly price?: string;
  readonly feeLabel?: string;
}

export const LATENESS_TEXTS = {
  expired: 'bag.fulfillmentExpiredMessage',
  tooSoon: 'bag.fulfillmentTooSoonMessage',
} as const satisfies Readonly<Record<string, TranslationKey>>;

interface Wording {
  readonly t: Translate;
  readonly tFromData: TranslateFromData;
  readonly locale: string;
  /** Numbers of this country are written as people there dial them. */
  readonly country: string;
}

const positionText = (position: readonly Position[] = []): string =>
  position.map(({ key, label, value }) => `${label || key} ${value}`).join(' • ');

/** As the clock at the place shows it, by which it was chosen. */
export function scheduleOf({ scheduled, destination, ...own }: BagFulfillment): string | undefined {
  const zone = destination?.timeZone;
  const there = (moment: Date): Date => convertToTimezone(moment, zone);
  const [start, end] = [scheduled?.minTime ?? own.minTime, scheduled?.maxTime ?? own.maxTime].map((time) =>
    time ? there(new Date(time)) : undefined,
  );
  if (start && end) return getHumanePeriod(start, end, there(new Date()), true);
  return start && formatDateTime(start).format('LYX');
}

function feeLabelOf({ type, fee, ...fulfillment }: BagFulfillment, { policy }: Bag): string | undefined {
  const { pickup, ...others } = policy?.fulfillments ?? {};
  if (type === FulfillmentType.PICKUP) {
    const kind = pickupTypeOf({ type, ...fulfillment });
    return pickup?.find((rules) => rules.type === kind)?.fee?.label;
  }
  return (fee ?? resolveFeeConfig(others[type]?.fee, new Date()))?.label;
}

function placeLines(
  fulfillment: BagFulfillment,
  { t, country }: Wording,
): Pick<FulfillmentSummary, 'title' | 'subtitle' | 'lines' | 'contact' | 'note' | 'invitation'> {
  const { type, destination: to = undefined, note } = fulfillment;
  const name = to?.name;
  const address = to?.short || to?.formatted || to?.street;
  const phone = getText(fulfillment.recipient, 'phone');
  const contact = phone && formatMobileNumberAdvanced(formatMobileNumber(phone), 'AUTO', country);
  const lines = [scheduleOf(fulfillment)];
  switch (type) {
    case FulfillmentType.DELIVER: {
      const title = name
        ? t('bag.fulfillmentHeaders.deliverTo', { name })
        : (address ?? t('bag.steps.deliveryAddress'));
      return { title, lines: name ? [address, ...lines] : lines, contact, note };
    }
    case FulfillmentType.PICKUP:
    case FulfillmentType.STORE:
      return {
        title: t('bag.fulfillmentHeaders.pickupAt', { name: name ?? t('fulfillmentType.pickup') }),
        lines,
        contact,
        note,
      };
    case FulfillmentType.VENDING:
      return { title: name ?? t('fulfillmentType.vending'), lines: [address] };
    case FulfillmentType.DINEIN: {
      const table = positionText(to?.position);
      const place = name ?? t('fulfillmentType.store');
      // Many codes call the spot by nothing but its table.
      const beside = place === table ? address : place;
      return {
        title: table || place,
        subtitle: table ? beside : undefined,
        lines: [],
        note,
        invitation: note ? undefined : t('bag.recipientSpecialInstructions'),
      };
    }
    default:
      return { title: t(getFulfillmentLabelKey(type)), lines: [name], contact, note };
  }
}

export function summarize(fulfillment: BagFulfillment, bag: Bag, wording: Wording): FulfillmentSummary {
  const { t, tFromData, locale } = wording;
  const off = fulfillment.discount?.amount ?? 0;
  const price = Math.max(0, fulfillment.price - off);
  const isPriced = fulfillment.price > 0 || off > 0;
  const label = isPriced ? feeLabelOf(fulfillment, bag) : undefined;
  return {
    ...placeLines(fulfillment, wording),
    ...(isPriced && { price: price === 0 ? t('bag.priceFree') : formatCurrencyDisplay(price, bag.currency, locale) }),
    ...(label && { feeLabel: translateFeeLabel(tFromData, label) }),
  };
}
