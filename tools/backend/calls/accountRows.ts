import { generateId } from '@/core/util/ids';
import type { Peer } from '../call';
import { mobileKey } from '../codes';
import type { Row } from '../records';
import type { Identity } from '../tokens';

export const accounts = (peer: Peer): Row[] =>
  peer.records
    .all('account')
    .map((stored) => stored.row)
    .filter((row) => !row.deletedAt);

export const identityOf = (account: Row): Identity => ({ accountId: account.id, personId: String(account.personId) });

/** The account of a mobile number; whoever is seen for the first time gets one. */
export function accountOf(mobile: string, peer: Peer): Row {
  const fullNumber = mobileKey(mobile);
  const known = accounts(peer).find((account) => account.mobile === fullNumber);
  if (known) return known;
  const personId = generateId();
  const phoneList = [{ id: generateId(), fullNumber, number: fullNumber, type: 'mobile', valid: true }];
  peer.records.put({ id: personId, _model: 'person', phoneList }, personId);
  return peer.records.put({ id: generateId(), _model: 'account', mobile: fullNumber, personId }, personId);
}
