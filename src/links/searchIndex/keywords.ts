/** Words by which the phone's search finds something whose title doesn't say them. */
import { findCardFacts, findKeywordTags } from '@/cards/cardFinding';
import { getBrandName } from '@/cards/cardNames';
import { spotlight as en } from '@/core/i18n/tables/en/spotlight';
import { spotlight as id } from '@/core/i18n/tables/id/spotlight';
import { spotlight as ja } from '@/core/i18n/tables/ja/spotlight';
import { spotlight as ko } from '@/core/i18n/tables/ko/spotlight';
import { spotlight as ms } from '@/core/i18n/tables/ms/spotlight';
import { spotlight as zhHans } from '@/core/i18n/tables/zh-Hans/spotlight';
import { spotlight as zhHant } from '@/core/i18n/tables/zh-Hant/spotlight';
import { spotlight as zhHantHK } from '@/core/i18n/tables/zh-Hant-HK/spotlight';
import { translateEntity } from '@/core/i18n/translateEntity';
import { isRemoteUrl } from '@/core/util/url';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Message } from '@/data/records/message';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import type { Reward } from '@/data/records/rewards/reward';
import { nameOfOffer, readOrder, rewardTexts, subjectOf } from './texts';
import { toCompactToken } from './words';

type Master = CardMaster | null;
type Words = ReadonlyArray<string | null | undefined>;
type Domain = keyof typeof en.keywords;

const CJK = /[\u3400-\u4DBF\u4E00-\u9FFF\uF900-\uFAFF]/;
/** People who speak several languages search in any of them. */
const LANGUAGES = [en, zhHans, zhHant, zhHantHK, ja, ko, id, ms];

/** The first of each, in the letters in which it came, by what it is told apart by. */
function addWords(words: Words, known = new Map<string, string>()): Map<string, string> {
  for (const word of words) {
    const text = word?.trim();
    const key = text && (CJK.test(text) ? text : text.toLowerCase());
    if (text && key && !known.has(key)) known.set(key, text);
  }
  return known;
}

const domainWords = new Map<Domain, ReadonlyMap<string, string>>();

/** The same for all cards: hundreds of them are described in a row. */
function wordsOf(domain: Domain): ReadonlyMap<string, string> {
  const words = domainWords.get(domain) ?? addWords(LANGUAGES.flatMap(({ keywords }) => keywords[domain].split(',')));
  domainWords.set(domain, words);
  return words;
}

const ENDS_IN_S = /^[a-z\d]{3,}[a-z]s$/i;
/** "Campus", "Paris" and "physics" are no plurals. */
const NO_PLURAL = /(?:ss|us|is|as|ics)$/i;

/** Written together, and one of several. */
const aliasesOf = (word: string): string[] => [
  toCompactToken(word).toLowerCase(),
  ...(ENDS_IN_S.test(word) && !NO_PLURAL.test(word) ? [word.slice(0, -1).toLowerCase()] : []),
];

function complete(words: Words, domain: Domain): string[] {
  const own = addWords(words);
  const all = addWords([...own.values()].flatMap(aliasesOf), own);
  for (const [key, text] of wordsOf(domain)) if (!all.has(key)) all.set(key, text);
  return [...all.values()];
}

function brandWords(master: Master): Words {
  if (!master) return [];
  const translated = translateEntity<Partial<CardMaster['brand']>>(master, 'brand');
  return [translated?.short, translated?.long, master.brand?.short, master.brand?.long, master.name];
}

export const cardKeywords = (card: Card, master: CardMaster, title: string): string[] =>
  complete([getBrandName(master), title, ...findCardFacts(card, master).words], 'card');

export const offerKeywords = (offer: Offer, master: Master): string[] =>
  complete(
    [offer.kind, offer.brand, ...brandWords(master), nameOfOffer(offer), ...findKeywordTags(master)],
    offer.kind === OfferKind.TICKET ? 'ticket' : 'offer',
  );

/** A preview is a text of the brand's, or a picture's address. */
function previewWords({ preview }: Message): string {
  const text = (preview ?? '')
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  return isRemoteUrl(text) ? '' : text;
}

export const messageKeywords = (message: Message, master: Master): string[] =>
  complete(
    [
      ...[...brandWords(master), message.sender?.name, subjectOf(message), previewWords(message)],
      ...[...findKeywordTags(master), ...(message.tags?.category ?? [])],
    ],
    'message',
  );

export const receiptKeywords = (message: Message, master: Master): string[] =>
  complete(
    [
      ...[...brandWords(master), message.sender?.name, readOrder(message).number],
      ...[...findKeywordTags(master), ...(message.tags?.category ?? [])],
    ],
    'receipt',
  );

export function rewardKeywords(reward: Reward, master: Master): string[] {
  const { brand, name } = rewardTexts(reward);
  const levels = reward.levels.map((level) => level.name);
  const own = [brand, reward.brand, name, reward.name, ...levels];
  return complete([...own, ...brandWords(master), ...findKeywordTags(master)], 'reward');
}
