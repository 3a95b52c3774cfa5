/** Who is behind a host: its brand, as far as a card program or its merchant names it. */
import { isObject, parseJson } from '@/core/util/objects';
import { type Address, hostOf, isOnWeb, isPrivate, readAddress } from '@/platform/address';
import { getRealmInstance } from '../database/handle';
import { toPlainObject } from '../records/base/stringified';
import type { CardMaster } from '../records/cards/cardMaster';
import type { Merchant } from '../records/places/merchant';

/** An address in the middle of other words, such as a link in an article, is not the brand's own. */
function addressesIn(value: unknown): Address[] {
  if (typeof value === 'string') {
    const address = /^(?:http|ws)s?:/i.test(value) ? readAddress(value) : undefined;
    if (address) return [address];
    // What has many members is stored as text.
    return /^[[{]/.test(value) ? addressesIn(parseJson(value)) : [];
  }
  if (Array.isArray(value)) return value.flatMap(addressesIn);
  return isObject(value) ? Object.values(value).flatMap(addressesIn) : [];
}

const isSafe = (address: Address): boolean => /^(?:https|wss):/.test(address);

/** The site itself, or what lies below it. */
const isWithin = (address: Address, site: Address): boolean =>
  `.${hostOf(address)}`.endsWith(`.${hostOf(site).replace(/^www\./, '')}`) && (isSafe(address) || !isSafe(site));

/** The merchants that name it. */
function ownersOf(address: Address): ReadonlySet<string> {
  const database = getRealmInstance();
  const owners = new Set<string>();
  const look = (records: readonly object[], ownerOf: (record: never) => string) => {
    for (const record of records) {
      const sites = addressesIn(toPlainObject(record));
      if (sites.some((site) => isWithin(address, site))) owners.add(ownerOf(record as never));
    }
  };
  look([...database.objects<CardMaster>('CardMaster')], ({ id, merchantId }: CardMaster) => merchantId || id);
  look([...database.objects<Merchant>('Merchant')], ({ id }: Merchant) => id);
  return owners;
}

/** Pages of several brands lie there. */
export const isShared = (address: Address): boolean => ownersOf(address).size > 1;

/** A host that several brands share is nobody's, and so is what stands in somebody's home. */
export function isOfBrand(address: Address, cardMaster: Pick<CardMaster, 'id' | 'merchantId'> | undefined): boolean {
  if (!cardMaster || !isOnWeb(address) || isPrivate(address)) return false;
  const owners = ownersOf(address);
  return owners.size === 1 && owners.has(cardMaster.merchantId || cardMaster.id);
}
