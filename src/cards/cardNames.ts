/** The names of a brand and of a card, in the language of the app where the brand translated them. */
import { listTexts, translate } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import { getText } from '@/core/util/objects';
import { isCustomCard } from '@/data/records/cards/cardMaster';
import type { CardMasterBrand } from '@/data/records/cards/cardMasterParts';
import type { FaceCard, FaceMaster } from './face/types';

/** What cards are called until somebody names their holder. Stored on all phones of the person, so never translated. */
export const NEW_CARD_NAME = 'New Card';

/** A name of blanks alone would leave the card without one. */
const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';
const firstText = (...values: unknown[]): string => values.find(isText) ?? '';

type BrandNames = Partial<Pick<CardMasterBrand, 'long' | 'short'>> | null;

/** In the order in which they are looked for. */
function brandNamesOf(master: FaceMaster): unknown[] {
  const translated = translateEntity<BrandNames>(master, 'brand');
  return [translated?.long, translated?.short, master.brand?.long, master.brand?.short];
}

export function getBrandName(master: FaceMaster): string {
  return isCustomCard(master.id) ? translate('card.custom') : firstText(...brandNamesOf(master), master.name);
}

/** Where the name of something else follows. */
export function getShortBrandName(master: FaceMaster): string {
  const translated = translateEntity<BrandNames>(master, 'brand');
  return firstText(translated?.short, translated?.long, master.brand?.short, master.brand?.long, master.name);
}

/** The name of the card program. */
export function getMasterName(master: FaceMaster): string {
  return firstText(!isCustomCard(master.id) && translateEntity(master, 'name'), master.name);
}

/** The name that the person gave the card, else that of its program. */
export function getCardDisplayName(card: Partial<FaceCard>, master: FaceMaster): string {
  return firstText(getText(card.formData, 'cardName'), getMasterName(master));
}

/** Whose card it is, where the card's name stands beside it: nothing when that one says it already. */
export const getNameBeside = (brandName: string, cardName: string): string =>
  cardName.toLocaleLowerCase().includes(brandName.toLocaleLowerCase()) ? '' : brandName;

/** For those who don't see the card's picture. A card of one's own can be called the same in all of them. */
export const getSpokenNames = (card: {
  readonly brandName: string;
  readonly cardName: string;
  readonly userDisplayName: string;
}): string =>
  listTexts(
    ...new Set([getNameBeside(card.brandName, card.cardName), card.cardName, card.userDisplayName].filter(isText)),
  );

/** Whose card it is. */
export function getHolderName({ displayName }: Partial<FaceCard>): string {
  return isText(displayName) && displayName !== NEW_CARD_NAME ? displayName : '';
}

/** A card that is called like its brand is so once. */
const joined = (...names: unknown[]): string => [...new Set(names.filter(isText))].join(' ');

/**
 * As it is printed on the face. A brand whose long name is empty, and not absent, wants only the
 * card's name there; a card of the person's own has no brand.
 */
export function getFullCardName(cardName: string, master: FaceMaster): string {
  const brandName = brandNamesOf(master).find((name) => name !== undefined && name !== null);
  return isCustomCard(master.id) ? cardName : joined(brandName, cardName);
}

/** The same for a card that nobody has yet: there the brand always tells whose it is. */
export function getFullMasterName(master: FaceMaster): string {
  return isCustomCard(master.id)
    ? getMasterName(master)
    : joined(firstText(...brandNamesOf(master)), getMasterName(master));
}
