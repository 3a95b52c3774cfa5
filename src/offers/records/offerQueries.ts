/** Conditions that several queries over offers share, in the database's words. */
import { OfferState } from '@/data/records/offers/offerVocabulary';

const { CANCELLED, PENDING, TRANSFERRING, TRANSFERRED } = OfferState;

/** What the person may see at all. */
export const VISIBLE = 'deletedAt == null && visible != false';
/** $0 is the time. */
export const KEPT = '(purgeTime == null || purgeTime > $0)';
/** What a card shows of its offers; $0 is the time. */
export const SHOWN = `${VISIBLE} && state != "${CANCELLED}" && state != "${PENDING}" && ${KEPT}`;
/** Tickets that let somebody in; $0 is the time. */
export const ADMITTING = `${SHOWN} && state != "${TRANSFERRING}" && state != "${TRANSFERRED}" && (endTime == null || endTime > $0)`;
/** Given to the person, who has not been told; $0 is the time, $1 the ids of those that nobody could answer to. */
export const UNANNOUNCED =
  `${VISIBLE} && ${KEPT} && state == "${OfferState.ACTIVE}" && (endTime == null || endTime > $0) && ` +
  'when.issued != null && (when.notified == null || id IN $1) && when.viewed == null && when.authorized == null';
