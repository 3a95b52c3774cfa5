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

interface Follower {
  readonly id: string;
  readonly formData: unknown;
  readonly changes: CardChanges;
}

/** What the profile says now; to be read before and after a change. */
export function readProfileValues(): ProfileValues {
  const person = getPartyServices().personService.getPerson();
  return person ? profileValuesOf(person) : {};
}

async function findFollowers(before: ProfileValues, after: ProfileValues): Promise<Follower[]> {
  const { cardService, cardMasterRepository, personService } = getPartyServices();
  const options = { personId: personService.getPersonId(), limit: Number.MAX_SAFE_INTEGER };
  const cards = (await cardService.getCards(options)).filter(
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
async function change(followers: readonly Follower[]): Promise<Outcome> {
  const { cardService } = getPartyServices();
  let changed = 0;
  for (const [index, { id, formData, changes }] of followers.entries()) {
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
  return { changed, total: followers.length };
}

/** Never fails: the profile has changed, whatever becomes of the cards. */
export async function updateFollowingCards(before: ProfileValues): Promise<Outcome> {
  try {
    const after = readProfileValues();
    if (isSameAnswer(before, after)) return NONE;
    const followers = await findFollowers(before, after);
    return followers.length > 0 ? await change(followers) : NONE;
  } catch (cause) {
    log.warn('Cards do not follow the profile', {}, cause);
    return NONE;
  }
}
