/** Chooses the cards that the library opens with, in tiers: what brands feature, what is popular here, what suits the person. */
import { type CardMasterThumbnail, type CatalogueEntry, isOfferedIn } from '@/cards/search/catalogue';
import type { Affinities } from '@/settings/installation/context';
import { createScorer, type DiscoverCategory, type Taste } from './affinity';

export type FeaturedReason = 'featured' | 'popular' | 'recommended' | 'new';
export interface FeaturedCard extends CardMasterThumbnail {
  readonly featuredReason: FeaturedReason;
}

export interface Shopper extends Taste {
  readonly country: string;
  readonly regions: readonly string[];
  readonly categories: readonly DiscoverCategory[];
  /** Card masters that the person has cards of. */
  readonly excludedIds: ReadonlySet<string>;
}

const ROW_SIZE = 12;
const POPULAR_HERE = 10;
const POPULAR_ABROAD = 2;
/** With fewer than these the row is filled with anything that is offered here. */
const ENOUGH = 8;
const POOL_SIZE = 100;
const MOST_PER_AFFINITY = 20;
const AFFINITIES_USED = 5;
const NEW_MS = 14 * 24 * 60 * 60 * 1000;

/** Whether a card came to the library in the last two weeks. */
export const isNewCard = ({ createdAt }: Pick<CardMasterThumbnail, 'createdAt'>, now: number): boolean =>
  now - createdAt.getTime() <= NEW_MS;

type Matches = (entry: CatalogueEntry) => boolean;
interface Candidate {
  readonly entry: CatalogueEntry;
  readonly score: number;
}
interface Chosen extends Candidate {
  readonly tier: number;
  readonly reason: FeaturedReason;
}

const byScore = (one: Candidate, other: Candidate): number => other.score - one.score;

function firstMatching(entries: readonly CatalogueEntry[], matches: Matches, limit: number): CatalogueEntry[] {
  const found: CatalogueEntry[] = [];
  for (const entry of entries) {
    if (found.length >= limit) break;
    if (matches(entry)) found.push(entry);
  }
  return found;
}

const strongest = (affinities: Affinities): string[] =>
  Object.entries(affinities)
    .filter(([, value]) => value > 0)
    .sort(([, one], [, other]) => other - one)
    .slice(0, AFFINITIES_USED)
    .map(([key]) => key);

/** Cards of the brands and categories that the person cares for most, wherever they are offered. */
function findFavourites(entries: readonly CatalogueEntry[], shopper: Shopper, isFree: Matches): CatalogueEntry[] {
  const tags = strongest(shopper.categoryAffinities).flatMap(
    (key) => shopper.categories.find((category) => category.key === key)?.tags ?? [],
  );
  const wishes: Matches[] = [
    ...strongest(shopper.brandAffinities).map(
      (key): Matches =>
        ({ brandKey }) =>
          brandKey === key,
    ),
    ...tags.map(
      (tag): Matches =>
        ({ categories }) =>
          categories.includes(tag),
    ),
  ];
  const pool = new Set<CatalogueEntry>();
  for (const isWished of wishes) {
    const isWanted: Matches = (entry) => isWished(entry) && isFree(entry) && !pool.has(entry);
    const room = Math.min(MOST_PER_AFFINITY, POOL_SIZE - pool.size);
    for (const entry of firstMatching(entries, isWanted, room)) pool.add(entry);
  }
  return [...pool];
}

/** `catalogue`: the most popular first. */
export function getFeaturedCards(
  catalogue: readonly CatalogueEntry[],
  shopper: Shopper,
  max = ROW_SIZE,
): FeaturedCard[] {
  const { country, regions, categories, excludedIds } = shopper;
  const entries = catalogue.filter(({ isShown }) => isShown);
  const scoreOf = createScorer(shopper, categories);
  const chosen: Chosen[] = [];
  const taken = new Set(excludedIds);
  const isFree: Matches = ({ thumbnail }) => !taken.has(thumbnail.id);

  const choose = (tier: number, reason: FeaturedReason, found: readonly CatalogueEntry[], quota: number) => {
    const best = found.map((entry) => ({ entry, score: scoreOf(entry) })).sort(byScore);
    for (const candidate of best.slice(0, quota)) {
      taken.add(candidate.entry.thumbnail.id);
      chosen.push({ ...candidate, tier, reason });
    }
  };
  const fill = (tier: number, reason: FeaturedReason, matches: Matches, cap = max) => {
    const quota = Math.min(cap, max - chosen.length);
    // Twice as many as there is room for, so that what suits the person can pass the more popular.
    const found = firstMatching(entries, (entry) => isFree(entry) && matches(entry), 2 * quota);
    choose(tier, reason, found, quota);
  };

  fill(1, 'featured', (entry) => entry.isFeatured && isOfferedIn(entry, regions));
  const isPopular: Matches = ({ popularity }) => popularity !== null;
  const isOnlyHere: Matches = ({ countries }) => countries.length === 1 && countries[0] === country;
  fill(2, 'popular', (entry) => isPopular(entry) && isOnlyHere(entry), POPULAR_HERE);
  const isHereToo: Matches = (entry) => entry.countries.length !== 1 && isOfferedIn(entry, [country]);
  fill(2, 'popular', (entry) => isPopular(entry) && isHereToo(entry), POPULAR_ABROAD);
  for (const region of regions) fill(3, 'recommended', ({ countries }) => countries.includes(region));
  choose(4, 'recommended', findFavourites(entries, shopper, isFree), max - chosen.length);
  if (chosen.length < ENOUGH) fill(5, 'recommended', (entry) => isOfferedIn(entry, [country]));

  return chosen.sort(inOrder).map(toFeaturedCard);
}

const nameOf = ({ entry: { thumbnail } }: Chosen): string => thumbnail.brandShort ?? thumbnail.name;

const inOrder = (one: Chosen, other: Chosen): number =>
  one.tier - other.tier || byScore(one, other) || nameOf(one).localeCompare(nameOf(other));

function toFeaturedCard({ entry: { thumbnail }, reason }: Chosen): FeaturedCard {
  const isNew = reason !== 'popular' && isNewCard(thumbnail, Date.now());
  return { ...thumbnail, featuredReason: isNew ? 'new' : reason };
}
