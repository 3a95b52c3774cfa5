/** Who is behind a host: its brand, as far as a card program or its merchant names it. */
import { isOwnHost } from '@/core/settings/appAddresses';
import { isObject, parseJson } from '@/core/util/objects';
import { type Address, hostOf, isOnWeb, isPrivate, isSameOrigin, readAddress } from '@/platform/address';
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

type Program = Pick<CardMaster, 'id' | 'merchantId'>;

const ownerOf = ({ id, merchantId }: Program): string => merchantId || id;

/** The merchants that name its host. */
function ownersOf(address: Address): ReadonlySet<string> {
  const database = getRealmInstance();
  const isNamedBy = (record: object) => addressesIn(toPlainObject(record)).some((site) => isWithin(address, site));
  return new Set([
    ...[...database.objects<CardMaster>('CardMaster')].filter(isNamedBy).map(ownerOf),
    ...[...database.objects<Merchant>('Merchant')].filter(isNamedBy).map(({ id }) => id),
  ]);
}

/** A host that several brands share is nobody's, and so are the product's, and what stands in somebody's home. */
export function isOfBrand(address: Address, cardMaster: Program | undefined): boolean {
  if (!cardMaster || !isOnWeb(address) || isPrivate(address) || isOwnHost(hostOf(address))) return false;
  const owners = ownersOf(address);
  return owners.size === 1 && owners.has(ownerOf(cardMaster));
}

export const isOfSomeBrand = (page: Address): boolean => isOnWeb(page) && ownersOf(page).size > 0;

/** The pages that the program names for its widgets. */
const pagesOf = (cardMaster: CardMaster | undefined): Address[] => addressesIn(toPlainObject(cardMaster)?.widgets);

/** Whether a page lies on an origin that the program names for one of its widgets. */
export const isOnOwnSite = (page: string, cardMaster: CardMaster | undefined): boolean =>
  pagesOf(cardMaster).some((own) => isSameOrigin(page, own));

const pathOf = (address: Address): string => new URL(address).pathname.replace(/\/+$/, '');

/** Some servers take encoded steps for steps, and would lead out of the folder. */
const isBelow = (page: Address, own: Address): boolean =>
  pathOf(page) === pathOf(own) ||
  (pathOf(own) !== '' && pathOf(page).startsWith(`${pathOf(own)}/`) && !/%(?:2[ef]|5c)/i.test(page));

/**
 * Whether a page that anybody can have named opens for the program, and so speaks for its card. Where other brands have
 * pages on the host, too, it lies below one of the program's own, or the usual one of its widget: once it is open, it
 * could give itself any path.
 */
export function mayOpenFor(cardMaster: CardMaster | undefined, page: Address, usual?: Address): boolean {
  if (isOwnHost(hostOf(page))) return false;
  const own = [...pagesOf(cardMaster), ...(usual ? [usual] : [])].filter((known) => isSameOrigin(page, known));
  return own.length > 0 && (ownersOf(page).size <= 1 || own.some((known) => isBelow(page, known)));
}
