/** After a change of the profile: every card that was filled in from it is brought up to date. */
import { ErrorCategory, ErrorHandler, ErrorSeverity } from '@/core/errors/errorHandler';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import { toPlainObject } from '@/data/records/base/stringified';
import { isOrvikID } from '@/data/records/cards/cardMaster';
import { isSameAnswer } from '@/forms/values/formValues';
import { type CardChanges, cardChangesFor, type ProfileValues, profileValuesOf } from './cardChanges';

const EMITTER = 'FollowingCards';
const log = logger(EMITTER);
/** Between them the screen gets its turn. */
const AT_ONCE = 10;

interface Outcome {
  readonly changed: number;
  readonly total: number;
}
const NONE: Outcome = { changed: 0, total: 0 };

interface AffectedCard {
  readonly id: string;
  readonly formData: unknown;
  readonly changes: CardChanges;
}

/** What the profile says now; to be read before and after a change. */
export function readProfileValues(): ProfileValues {
  const person = getPartyServices().personService.getPerson();
  return person ? profileValuesOf(person) : {};
}

export async function findAffectedCards(
  personId: string,
  before: ProfileValues,
  after: ProfileValues,
): Promise<AffectedCard[]> {
  const { cardService, cardMasterRepository } = getPartyServices();
  const cards = (await cardService.getCards({ personId, limit: Number.MAX_SAFE_INTEGER })).filter(
    ({ hiddenAt, masterId }) => !hiddenAt && masterId && !isOrvikID(masterId),
  );
  const masterIds = [...new Set(cards.map(({ masterId }) => masterId))];
  const masters = masterIds.length > 0 ? await cardMasterRepository.findByIds(masterIds) : [];
  const mastersById = new Map(masters.map((master) => [master.id, master]));
  return cards.flatMap((card) => {
    const changes = cardChangesFor(card, mastersById.get(card.masterId) ?? null, before, after);
    return changes ? [{ id: card.id, formData: toPlainObject(card.formData), changes }] : [];
  });
}

/** What is left of them when the person has signed out meanwhile stays as it is. */
export async function applyCardUpdates(affected: readonly AffectedCard[]): Promise<Outcome> {
  if (affected.length === 0) return NONE;
  const { cardService } = getPartyServices();
  let changed = 0;
  for (const [index, { id, formData, changes }] of affected.entries()) {
    if (index % AT_ONCE === AT_ONCE - 1) await delay(0);
    if (!hasPartyServices() || getPartyServices().cardService !== cardService) return NONE;
    const { displayName, values } = changes;
    const fields = Object.keys(values);
    try {
      const form = fields.length > 0 && { formData: { ...(formData as object), ...values } };
      await cardService.updateCard(id, { ...(displayName && { displayName }), ...form }, { skipSync: true });
      changed += 1;
    } catch (cause) {
      log.error(`Failed to update card ${id}`, cause);
      // The names of the fields only: their values are the person's own.
      const metadata = { cardId: id, fields, operation: 'cardSync' };
      await ErrorHandler.handleError(cause, ErrorCategory.DATABASE, ErrorSeverity.HIGH, { metadata });
    }
  }
  globalEventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'Card' }, EMITTER);
  return { changed, total: affected.length };
}

/** The names on the cards alone, and not those in their forms. */
export async function updateCardDisplayNames(personId: string, before: string, after: string): Promise<Outcome> {
  const affected = await findAffectedCards(personId, { displayName: before }, { displayName: after });
  return applyCardUpdates(
    affected.flatMap(({ changes: { displayName }, ...card }) =>
      displayName ? { ...card, changes: { displayName, values: {} } } : [],
    ),
  );
}

/** All that follow from what the profile said before. */
export async function followProfile(before: ProfileValues): Promise<Outcome> {
  const after = readProfileValues();
  if (isSameAnswer(before, after)) return NONE;
  const personId = getPartyServices().personService.getPersonId();
  return applyCardUpdates(await findAffectedCards(personId, before, after));
}

/** Never fails: the profile has changed, whatever becomes of the cards. */
export async function updateFollowingCards(before: ProfileValues): Promise<Outcome> {
  try {
    return await followProfile(before);
  } catch (cause) {
    log.warn('Cards do not follow the profile', {}, cause);
    return NONE;
  }
}
