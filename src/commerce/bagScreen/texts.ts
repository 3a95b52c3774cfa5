/** What a line of a bag is, in a few words. */

import { listTexts, type Translate, type TranslateFromData, translateDataLabel } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { formatCurrencyDisplay } from '@/core/money/money';
import { parseValueToDate } from '@/core/time/dateValues';
import { formatDateTime } from '@/core/time/formatDateTime';
import { objectsIn, type PlainObject } from '@/core/util/objects';
import { isChosen } from '../bag/prices';
import type { ChoiceGroup, ChoiceValue } from '../bagRecord';
import { labelOf, valueIdOf } from '../configurator/rules/itemConfig';

const log = logger('formatPrice');

const nameOf = (value: ChoiceValue): string => labelOf(value, valueIdOf(value));
const chosenIn = (group: PlainObject): ChoiceValue[] => objectsIn(group.values).filter(isChosen);

function formatGroup(group: PlainObject): string[] {
  // What the person has typed.
  if (!Array.isArray(group.values) || group.values.length === 0) return group.value ? [String(group.value)] : [];
  const chosen = chosenIn(group).filter((value) => nameOf(value));
  const isCounted = chosen.some(({ quantity = 1 }) => quantity > 1);
  return chosen.map((value) => (isCounted ? `${value.quantity ?? 1} x ${nameOf(value)}` : nameOf(value)));
}

const formatOptions = (options: unknown): string => listTexts(...objectsIn(options).flatMap(formatGroup));

/** With what was chosen for it in turn: "Burger (No onion, Large)". */
function formatBundled(value: ChoiceValue): string {
  const choices = listTexts(formatOptions(value.options), formatBundles(value.bundles));
  return choices ? `${nameOf(value)} (${choices})` : nameOf(value);
}

const formatBundles = (bundles: unknown): string =>
  listTexts(...objectsIn(bundles).flatMap(chosenIn).filter(nameOf).map(formatBundled));

export const formatOptionsAndBundles = (
  options: readonly ChoiceGroup[] | null | undefined,
  bundles: readonly ChoiceGroup[] | null | undefined,
): string => listTexts(formatOptions(options), formatBundles(bundles));

export function formatBookingSlot(start: unknown, end: unknown): string | undefined {
  const [from, to] = [start, end].map((time) => parseValueToDate(time));
  if (!from) return undefined;
  const begin = formatDateTime(from).format('DLYX');
  return to ? `${begin} – ${formatDateTime(to).format('LT')}` : begin;
}

const UNITS = {
  minute: 'duration.minute',
  minutes: 'duration.minute',
  hour: 'duration.hour',
  hours: 'duration.hour',
  day: 'duration.day',
  days: 'duration.day',
} as const;

/** As a shop writes it; a unit that nobody knows keeps its name. */
export function formatDuration({ value, unit }: { value?: number; unit?: string } = {}, t: Translate): string {
  if (!value || !unit) return '';
  const name = unit.toLowerCase();
  return Object.hasOwn(UNITS, name) ? t(UNITS[name as keyof typeof UNITS], { count: value }) : `${value} ${unit}`;
}

/** As everywhere in the app. Bags come from shops, and one without a currency shows the bare amount. */
export function formatPrice(amount: number, currency: string | { readonly code?: string } | null | undefined): string {
  const code = typeof currency === 'string' ? currency : currency?.code;
  if (typeof code !== 'string' || !code.trim()) {
    log.error(`Missing currency code for amount ${amount}`);
    return String(amount);
  }
  return formatCurrencyDisplay(amount, code);
}

/** Shops write "Service Fee"; a fee that nobody has translated keeps its name. */
export function translateFeeLabel(t: TranslateFromData, label: string): string {
  const name = label.replace(/\b(?:fees?|delivery|shipping)\b/gi, ' ');
  const translated = translateDataLabel(t, 'bag.fee', name);
  return translated === name ? label : translated;
}
