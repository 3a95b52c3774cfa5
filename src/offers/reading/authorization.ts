/** What a code that was read says to the redemption: whom it is for, when, and where it stands. */
import { namesIn, textIn } from '@/actions/command/data';
import type { PlainObject } from '@/core/util/objects';
import type { AuthorizationData } from '../redemption/checks';
import type { ReadCode } from './readCode';

interface Named {
  readonly masterIds: readonly string[];
  readonly through?: PlainObject;
}

export function authorizationBy({ by, payload }: ReadCode, { masterIds, through }: Named): AuthorizationData {
  const { data, startTime, endTime, minAppVersion } = payload ?? {};
  return {
    method: by === 'nfc' ? 'nfc' : 'scan',
    action: 'authorize',
    data: {
      masterIds,
      merchantIds: namesIn(data, 'merchantIds'),
      cardMasterIds: namesIn(data, 'cardMasterIds'),
      startTime: startTime?.toISOString(),
      endTime: endTime?.toISOString(),
      minAppVersion,
      through,
    },
  };
}

/** A till's code: a plain one is its name, one of ours says more. */
export function authorizationByTill(read: ReadCode): AuthorizationData {
  const { by, text, payload } = read;
  const data = payload?.data;
  const id = by === 'nfc' && data ? textIn(data, 'id') || JSON.stringify(data) : text;
  return authorizationBy(read, { masterIds: namesIn(data, 'masterIds'), through: { id, type: 'pos' } });
}
