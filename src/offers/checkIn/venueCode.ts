/** Whether a code at the door is for a ticket, and what it then says to the redemption. */
import { asWritten, namesIn, recordIn } from '@/actions/command/data';
import { spotIn } from '@/actions/command/spot';
import { ActionObject, EngageAction } from '@/actions/vocabulary';
import type { PlainObject } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { authorizationBy } from '../reading/authorization';
import type { ReadCode } from '../reading/readCode';
import type { AuthorizationData } from '../redemption/checks';

/** What a venue lets in. */
export interface VenueCode {
  readonly masterIds: readonly string[];
  readonly merchantIds: readonly string[];
  readonly cardMasterIds: readonly string[];
  readonly through?: PlainObject;
  readonly spot?: PlainObject;
  readonly authorizationData: AuthorizationData;
  /** Good without the server: the product has sealed it, and it names whom it lets in. */
  readonly isAuthorized: boolean;
}

/** Nothing for a code that is no check-in. */
export function toVenueCode(read: ReadCode): VenueCode | undefined {
  const { object, action, data } = read.payload ?? {};
  if (object !== ActionObject.ENGAGE || action !== EngageAction.CHECKIN || !data) return undefined;
  const masterIds = namesIn(data, 'ticket.masterIds');
  const [merchantIds, cardMasterIds] = [namesIn(data, 'merchantIds'), namesIn(data, 'cardMasterIds')];
  const through = asWritten(recordIn(data, 'through'));
  return {
    masterIds,
    merchantIds,
    cardMasterIds,
    through,
    spot: spotIn(data),
    authorizationData: authorizationBy(read, { masterIds, through }),
    isAuthorized: read.isSealed && [masterIds, merchantIds, cardMasterIds].some((ids) => ids.length > 0),
  };
}

/** A code without any ids lets everybody in. */
export function isFor(
  { masterIds, merchantIds, cardMasterIds }: VenueCode,
  { masterId, merchantId }: Pick<Offer, 'masterId' | 'merchantId'>,
  cardMasterId: string | undefined,
): boolean {
  if (masterIds.length > 0) return masterIds.includes(masterId);
  if (merchantIds.length === 0 && cardMasterIds.length === 0) return true;
  return [merchantId && merchantIds.includes(merchantId), cardMasterId && cardMasterIds.includes(cardMasterId)].some(
    Boolean,
  );
}
