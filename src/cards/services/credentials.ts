import { isObject, mergeObject, type PlainObject } from '@/core/util/objects';
import { getAppCredentialsForKind } from '@/data/secure/appCredentials';
import { SecureStorageService } from '@/data/secure/secureStorage';

/** Credentials from several places; the later ones win. A place that fails has none. */
export async function mergeCredentials(...places: Array<Promise<unknown>>): Promise<PlainObject> {
  const found = await Promise.all(places.map((place) => place.catch(() => null)));
  return found.filter(isObject).reduce<PlainObject>((merged, next) => mergeObject(merged, next), {});
}

// Those of one place; empty where there are none.

export const getAppCredentials = (kind: string, provider?: string): Promise<PlainObject> =>
  mergeCredentials(getAppCredentialsForKind(kind, provider));

export const getCardMasterCredentials = (masterId: string, kind: string, provider?: string): Promise<PlainObject> =>
  mergeCredentials(SecureStorageService.getMerchantCredential(masterId, kind, provider));

export const getCardCredentials = (cardId: string, kind: string, provider?: string): Promise<PlainObject> =>
  mergeCredentials(SecureStorageService.getCardCredential(cardId, kind, provider));
