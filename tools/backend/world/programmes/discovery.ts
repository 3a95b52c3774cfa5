/** How the library tells people of a brand that they don't know yet. */
import { CATEGORY_NAMES } from '../categories';
import { picture } from '../pictures';
import type { ProgrammePart } from './programme';

export interface DiscoveredBrand {
  description: string;
  /** From broad to narrow. */
  categories: readonly string[];
  keywords: readonly string[];
  /** Countries that know the brand; none means all. */
  countries?: readonly string[];
  popularity: number;
  members: number;
  featured?: boolean;
  /** Has come to the library just now. */
  isNew?: boolean;
  /** No page of its own before the form. */
  plain?: boolean;
  benefits: readonly (readonly [icon: string, text: string])[];
}

const translations = (categories: readonly string[]) => {
  const languages = Object.keys(CATEGORY_NAMES.dining ?? {});
  const names = (language: string) =>
    Object.fromEntries(categories.map((category) => [category, CATEGORY_NAMES[category]?.[language] ?? category]));
  return {
    default: 'en',
    t: Object.fromEntries(languages.map((language) => [language, { tags: { category: names(language) } }])),
  };
};

/** The first screen lays cards over each other: their names stand at the top. */
const ON_FIRST_SCREEN = ['lanternhall', 'tidewick', 'umaroku', 'morrowbean'];

export const discovery: ProgrammePart = (key, brand) => {
  const benefits = brand.benefits.map(([name, benefit]) => ({
    benefit,
    icon: { style: 'icon', props: { name, type: 'material' } },
  }));
  const preview = {
    headline: brand.programme,
    description: brand.description,
    heroImages: [picture(`${brand.art ?? key}-hero`)],
    highlights: benefits,
  };
  return {
    description: brand.description,
    discover: {
      enabled: true,
      regions: (brand.countries ?? []).map((country) => ({ country, name: '', kind: 'country' })),
      popularityScore: brand.popularity,
      featured: brand.featured ?? false,
      ...(!brand.plain && { preview }),
    },
    tags: { category: brand.categories, keyword: brand.keywords, system: [], user: [] },
    benefits,
    userCount: brand.members,
    priority: ON_FIRST_SCREEN.includes(key) ? 101 + ON_FIRST_SCREEN.indexOf(key) : brand.popularity,
    ...(!brand.isNew && { createdAt: '2025-03-01T00:00:00.000Z' }),
    globalize: translations(brand.categories),
  };
};
