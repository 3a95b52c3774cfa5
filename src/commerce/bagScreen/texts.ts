/** What a line of a bag is, in a few words. */
import { type Translate, type TranslateFromData, translateDataLabel } from '@/core/i18n/translate';
import { parseValueToDate } from '@/core/time/dateValues';
import { formatDateTime } from '@/core/time/formatDateTime';
import { objectsIn, type PlainObject } from '@/core/util/objects';
import { isChosen } from '../bag/prices';
import type { ChoiceGroup, ChoiceValue } from '../bagRecord';
import { labelOf, valueIdOf } from '../configurator/rules/itemConfig';

const SEPARATOR = ', ';

const nameOf = (value: ChoiceValue): string => labelOf(value, valueIdOf(value));
const chosenIn = (group: PlainObject): ChoiceValue[] => objectsIn(group.values).filter(isChosen);

function formatGroup(group: PlainObject): string[] {
  // What the person has typed.
  if (!Array.isArray(group.values) || group.values.length === 0) return group.value ? [String(group.value)] : [];
  const chosen = chosenIn(group).filter((value) => nameOf(value));
  const isCounted = chosen.some(({ quantity = 1 }) => quantity > 1);
  return chosen.map((value) => (isCounted ? `${value.quantity ?? 1} x ${nameOf(value)}` : nameOf(value)));
}

const formatOptions = (options: unknown): string => objectsIn(options).flatMap(formatGroup).join(SEPARATOR);

/** With what was chosen for it in turn: "Burger (No onion, Large)". */
function formatBundled(value: ChoiceValue): string {
  const choices = [formatOptions(value.options), formatBundles(value.bundles)].filter(Boolean).join(SEPARATOR);
  return choices ? `${nameOf(value)} (${choices})` : nameOf(value);
}

const formatBundles = (bundles: unknown): string =>
  objectsIn(bundles).flatMap(chosenIn).filter(nameOf).map(formatBundled).join(SEPARATOR);

export const formatOptionsAndBundles = (
  options: readonly ChoiceGroup[] | null | undefined,
  bundles: readonly ChoiceGroup[] | null | undefined,
): string => [formatOptions(options), formatBundles(bundles)].filter(Boolean).join(SEPARATOR);

export function formatBookingSlot(start: unknown, end: unknown): string | undefined {
  const [from, to] = [start, end].map((time) => parseValueToDate(time));
  if (!from) return undefined;
  const day = formatDateTime(from).format('ddd, lyx');
  return `${day}, ${[from, to].flatMap((time) => (time ? formatDateTime(time).format('LT') : [])).join(' – ')}`;
}

export function formatMinutes(minutes: number, t: Translate): string {
  const hours = Math.floor(minutes / 60);
  const rest = minutes % 60;
  const [ofHours, ofRest] = [t('duration.hour', { count: hours }), t('duration.minute', { count: rest })];
  if (hours === 0) return ofRest;
  return rest === 0 ? ofHours : t('duration.hourMinute', { hours: ofHours, minutes: ofRest });
}

/** Shops write "Service Fee"; a fee that nobody has translated keeps its name. */
export function translateFeeLabel(t: TranslateFromData, label: string): string {
  const name = label.replace(/\b(?:fees?|delivery|shipping)\b/gi, ' ');
  const translated = translateDataLabel(t, 'bag.fee', name);
  return translated === name ? label : translated;
}
