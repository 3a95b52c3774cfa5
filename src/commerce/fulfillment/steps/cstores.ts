/** Asks a brand's service for convenience stores that take its parcels. */
import { logger } from '@/core/log/logger';
import { getValue, objectsIn, parseJson } from '@/core/util/objects';
import type { Coordinates } from '@/location/types';
import { addressOf } from '@/platform/address';
import { sendHttp } from '@/platform/http';
import { HttpFailure } from '@/platform/http/types';
import type { ConvenienceStore } from '../fulfillmentChoice';

const log = logger('lookupCStores');

export type FoundStore = ConvenienceStore & { readonly distance?: number };

interface Lookup {
  readonly url: string;
  readonly brands: readonly string[];
  readonly position: Coordinates;
  readonly placeId?: string;
}

/** Never fails: a service that doesn't answer knows no stores. */
export async function lookUpStores({ url, brands, position, placeId }: Lookup): Promise<readonly FoundStore[]> {
  // Where the person lives stands in the query, and in no log.
  const address = url.split('?')[0];
  try {
    const query = new URLSearchParams({
      brands: JSON.stringify(brands),
      lat: String(position.lat),
      lng: String(position.lng),
      ...(placeId && { placeId }),
    });
    const service = addressOf(`${url}${url.includes('?') ? '&' : '?'}${query}`);
    const { status, text } = await sendHttp({ method: 'GET', url: service, isPersonal: true });
    if (status < 200 || status > 299) {
      log.warn('lookup non-2xx', { status, address });
      return [];
    }
    return objectsIn(getValue(parseJson(text), 'cstores')) as FoundStore[];
  } catch (cause) {
    log.error('lookup failed', { address }, cause instanceof HttpFailure ? undefined : cause);
    return [];
  }
}
