/**
 * Names an action that waits for a card. The same action in the same place has the same name, so that a second tap
 * takes the place of the first.
 */
import type { ActionCommand, ActionContext, KnownContext } from '../types';

type Known = KnownContext & {
  readonly cardMaster?: { readonly id: string };
  readonly person?: { readonly id: string };
  readonly tenantCode?: string;
};

const NO_CONTEXT = 'noctx';

/** A short name for a text; two texts hardly ever share one. */
export function djb2(text: string): string {
  let hash = 5381;
  for (let index = 0; index < text.length; index += 1) hash = (Math.imul(hash, 33) + text.charCodeAt(index)) | 0;
  return (hash >>> 0).toString(36);
}

function hash(value: object): string {
  try {
    return djb2(JSON.stringify(value));
  } catch {
    // A record that refers to itself.
    return 'unstringifiable';
  }
}

const hashIds = (ids: Readonly<Record<string, unknown>>): string =>
  Object.values(ids).every((id) => id === undefined) ? NO_CONTEXT : hash(ids);

export const hashCommandData = (data?: object): string => (data ? hash(data) : 'nodata');

export function hashFlatContext(context: ActionContext = {}): string {
  const { personId, cardId, cardMasterId, placeId, offerId, sessionId, through, tenantCode } = context;
  return hashIds({ personId, cardId, cardMasterId, placeId, offerId, sessionId, through, tenantCode });
}

export function hashRichContext(known: Known = {}): string {
  const { card, cardMaster, person, place, spot, context, tenantCode } = known;
  return hashIds({
    cardId: card?.id,
    cardMasterId: cardMaster?.id,
    personId: person?.id,
    placeId: place?.id,
    spotId: spot?.id,
    spotPlaceId: spot?.placeId,
    through: context?.through,
    tenantCode,
  });
}

export function buildLatchEntryId({ object, action, id, data, context }: ActionCommand, known?: Known): string {
  const about = id || `data:${hashCommandData(data)}`;
  const [flat, rich] = [hashFlatContext(context), hashRichContext(known)];
  const place = flat === NO_CONTEXT && rich === NO_CONTEXT ? '' : `:ctx:${flat}:${rich}`;
  return `${object}.${action}:${about}${place}`;
}
