import { isObject, mergeObject, type PlainObject } from '@/core/util/objects';

/** Credentials from several places; the later ones win. A place that fails has none. */
export async function mergeCredentials(...places: Array<Promise<unknown>>): Promise<PlainObject> {
  const found = await Promise.all(places.map((place) => place.catch(() => null)));
  return found.filter(isObject).reduce<PlainObject>((merged, next) => mergeObject(merged, next), {});
}
