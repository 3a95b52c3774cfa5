import { filledText, isObject, objectsIn } from '@/core/util/objects';

interface CardPath {
  readonly cardId?: string;
  readonly masterId?: string;
  readonly widgetKey?: string;
  /** What the widget is handed. */
  readonly navParam?: unknown;
}

/** An older navigation path: [{card: id or {id, masterId}}, {widget key: anything}]. Null when it has no steps. */
export function readCardPath(path: unknown): CardPath | null {
  const steps = objectsIn(path);
  if (steps.length === 0) return null;
  const card = steps.find((step) => 'card' in step)?.card;
  const [widgetKey, navParam] = Object.entries(steps.find((step) => !('card' in step)) ?? {})[0] ?? [];
  const target = isObject(card)
    ? { cardId: filledText(card.id), masterId: filledText(card.masterId) }
    : { cardId: filledText(card) };
  return { ...target, widgetKey, navParam };
}
