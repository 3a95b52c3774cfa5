/**
 * Finds the card that is meant, and what of it, in the shapes in which requests, links and pushes
 * name one: a list such as [{card: …}, {offer: …}], targets of nested navigators, plain fields.
 */
import { readCardPath } from '@/actions/cardPath';
import { filledText, isObject, type PlainObject } from '@/core/util/objects';

export interface CardTarget {
  /** Empty when only the card's program is known, or something on the card. */
  cardId: string;
  widgetKey?: string;
  /** An offer, a reward, a message of that widget. */
  entityId?: string;
  /** What a brand has made a message of: its end is enough, as in the links that people share. */
  templateId?: string;
  masterId?: string;
  widgetKind?: string;
  navParam?: PlainObject;
  /** The card flies back into its row. */
  morphOnBack?: true;
  options?: { animation?: unknown; animationDuration?: unknown; gestureEnabled?: unknown };
}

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
  const path = readCardPath(input.nav);
  const cardId = path?.cardId ?? filledText(input.cardId);
  if (!path || !(cardId || path.masterId)) return undefined;
  const target = {
    cardId: cardId ?? '',
    widgetKey: path.widgetKey ?? filledText(input.to),
    masterId: path.masterId,
    navParam: filled(path.navParam),
  };
  return withManner(target, input);
}

/** The names under which an offer, a message and the like are handed on. */
const ENTITIES = ['entityId', 'offerId', 'ticketId', 'rewardSetId', 'messageId'] as const;

function fromFields(input: PlainObject): CardTarget | undefined {
  const target = {
    cardId: filledText(input.cardId) ?? '',
    widgetKey: filledText(input.widgetKey),
    widgetKind: filledText(input.widgetKind),
    entityId: ENTITIES.map((name) => filledText(input[name])).find(Boolean),
    templateId: filledText(input.templateId),
    masterId: filledText(input.masterId) ?? filledText(input.cardMasterId),
    navParam: filled(input.navParam),
  };
  const isEntityKnown = (target.entityId || target.templateId) && target.widgetKind;
  const isKnown = target.cardId || target.masterId || isEntityKnown;
  return isKnown ? withManner(target, input) : undefined;
}

/** What the widget is handed names its entity, too. */
function withEntity(target: CardTarget | undefined): CardTarget | undefined {
  const entityId = target?.entityId ?? filledText(target?.navParam?.id);
  return target && entityId ? { ...target, entityId } : target;
}

export function extractCardDetailParams(input: unknown): CardTarget | undefined {
  if (!isObject(input)) return undefined;
  const found = [fromList(input), extractCardDetailParams(input.params), fromFields(input)];
  return withEntity(found.find((target) => target?.cardId) ?? found.find(Boolean));
}
