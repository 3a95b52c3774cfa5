import { filledText, getText, type PlainObject } from '@/core/util/objects';

/** For whom or what an engagement is asked for: a card by its id, "*" for any, or a record of ids. */
export type EngageContext = string | PlainObject;

const PARTS = [
  ['userId', 'user'],
  ['cardId', 'card'],
  ['merchantId', 'merchant'],
  ['locationId', 'location'],
] as const;

export const cardIdOf = (context: EngageContext): string =>
  (typeof context === 'string' ? context : getText(context, 'cardId')) || '*';

/** Under it somebody can ask not to be disturbed about just that. */
export function buildContextKey(context: EngageContext): string {
  if (typeof context === 'string') return context;
  const named = PARTS.flatMap(([field, name]) => {
    const id = filledText(context[field]);
    return id ? [`${name}:${id}`] : [];
  });
  return named.join('|') || 'global';
}
