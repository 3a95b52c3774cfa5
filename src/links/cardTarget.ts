/**
 * Finds the card that is meant, and what of it, in the shapes in which requests, links and pushes
 * name one: a list such as [{card: …}, {offer: …}], targets of nested navigators, plain fields.
 */
import { isObject, type PlainObject } from '@/core/util/objects';

export interface CardTarget {
  /** Empty when only the card master is known. */
  cardId: string;
  widgetKey?: string;
  /** An offer, a reward, a message of that widget. */
  entityId?: string;
  masterId?: string;
  widgetKind?: string;
  navParam?: PlainObject;
  /** The card flies back into its row. */
  morphOnBack?: true;
  options?: { animation?: unknown; animationDuration?: unknown; gestureEnabled?: unknown };
}

const textOf = (value: unknown): string | undefined => (typeof value === 'string' && value ? value : undefined);
const filled = (value: unknown): PlainObject | undefined =>
  isObject(value) && Object.keys(value).length > 0 ? value : undefined;

function optionsOf(input: PlainObject): CardTarget['options'] {
  const given = { ...(isObject(input.options) ? input.options : {}), ...input };
  const { animation, animationDuration, gestureEnabled } = given;
  const isGiven = [animation, animationDuration, gestureEnabled].some((value) => value !== undefined);
  return isGiven ? { animation, animationDuration, gestureEnabled } : undefined;
}

/** What all shapes share; absent members are left out. */
function withManner(target: CardTarget, input: PlainObject): CardTarget {
  const fliesBack = input.morphOnBack === true || input.morphOnBack === 'backward';
  const all = { ...target, ...(fliesBack && { morphOnBack: true as const }), options: optionsOf(input) };
  return Object.fromEntries(Object.entries(all).filter(([, value]) => value !== undefined)) as unknown as CardTarget;
}

function fromList(input: PlainObject): CardTarget | undefined {
  const steps = Array.isArray(input.nav) ? input.nav.filter(isObject) : [];
  const card = steps.find((step) => 'card' in step)?.card;
  const [widgetKey, navParam] = Object.entries(steps.find((step) => !('card' in step)) ?? {})[0] ?? [];
  const cardId = textOf(isObject(card) ? card.id : card) ?? textOf(input.cardId);
  const masterId = isObject(card) ? textOf(card.masterId) : undefined;
  if (steps.length === 0 || !(cardId || masterId)) return undefined;
  const target = {
    cardId: cardId ?? '',
    widgetKey: widgetKey ?? textOf(input.to),
    masterId,
    navParam: filled(navParam),
  };
  return withManner(target, input);
}

function fromFields(input: PlainObject): CardTarget | undefined {
  const cardId = textOf(input.cardId);
  if (!cardId) return undefined;
  const entity = input.entityId ?? input.offerId ?? input.rewardSetId ?? input.messageId;
  const target = {
    cardId,
    widgetKey: textOf(input.widgetKey),
    widgetKind: textOf(input.widgetKind),
    entityId: textOf(entity),
    masterId: textOf(input.masterId) ?? textOf(input.cardMasterId),
    navParam: filled(input.navParam),
  };
  return withManner(target, input);
}

export function extractCardDetailParams(input: unknown): CardTarget | undefined {
  if (!isObject(input)) return undefined;
  return fromList(input) ?? extractCardDetailParams(input.params) ?? fromFields(input);
}
