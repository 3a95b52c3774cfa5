/** What the brands write to their members, and for everybody who looks around. */
import type { BrandKey } from './brands';

interface Words {
  subject: string;
  text: readonly string[];
}

/** The brands, and the app itself. */
export type SenderKey = BrandKey | 'orvik';

export interface Letter extends Words {
  brand: SenderKey;
  kind: 'message' | 'receipt' | 'discover';
  hoursAgo: number;
  read?: boolean;
  /** Sections of the Discover feed. */
  topics?: readonly string[];
  /** Where the feed has it; everywhere without them. */
  countries?: readonly string[];
  /** In other languages, each with a page of its own. */
  translations?: Readonly<Record<string, Words>>;
  /** The cover says it all: there is nothing to open. */
  isNote?: boolean;
  /** Words alone, on the brand's colour. */
  isPlain?: boolean;
  /** Moves on the cover until its page is there. */
  film?: string;
  /** Asks for a yes or no, and remembers it. */
  question?: string;
  /** Sold on the page, into the card's bag, or into the letter's own. */
  product?: { sku: string; title: string; price: number; hasOwnBag?: boolean };
  /** Lines with their prices. */
  receipt?: readonly (readonly [what: string, price: number])[];
}

/** Everybody gets it with the app's own card, and learns what that is for. */
export const WELCOME: Letter = {
  brand: 'orvik',
  kind: 'message',
  subject: 'This card is yours',
  hoursAgo: 0,
  isPlain: true,
  text: [
    'It belongs to you, not to a shop. What we have for you comes here: offers, news, and now and then a gift.',
    'Your account is one tap away, below the card.',
  ],
};

export const LETTERS: readonly Letter[] = [
  {
    brand: 'morrowbean',
    kind: 'message',
    subject: 'The Huila harvest is in',
    hoursAgo: 5,
    text: [
      'It smells of red apples and a little of rain. We roasted the first sacks this morning.',
      'Taste it from tomorrow at every bar. Members get the first cup.',
    ],
    product: { sku: 'huila', title: 'Huila, 250 g', price: 24 },
    translations: {
      ja: {
        subject: 'ウィラの新豆が届きました',
        text: [
          '赤いりんごと、少しだけ雨の香りがします。今朝、最初の麻袋を焙煎しました。',
          '明日からすべてのお店でお楽しみいただけます。最初の一杯は会員の皆さまに。',
        ],
      },
    },
  },
  {
    brand: 'morrowbean',
    kind: 'message',
    subject: 'Will you cup with us on Sunday?',
    hoursAgo: 31,
    isPlain: true,
    text: ['Six bowls, one spoon, no wrong answers. We begin at ten and are done before lunch.'],
    question: 'Shall we keep you a spoon?',
  },
  {
    brand: 'morrowbean',
    kind: 'receipt',
    subject: 'Receipt: S$14.60',
    hoursAgo: 54,
    read: true,
    text: [],
    receipt: [
      ['2 × Flat white', 10.8],
      ['Rye cookie', 3.8],
    ],
  },
  {
    brand: 'cinevane',
    kind: 'message',
    subject: 'Two seats for Friday',
    hoursAgo: 26,
    text: [
      'Your tickets for “Harbour of Glass” are in the wallet.',
      'Come a little early: the trailer is worth it this time.',
    ],
    film: 'cinevane-reel',
  },
  {
    brand: 'aerolune',
    kind: 'message',
    subject: 'Your wing turns silver again',
    hoursAgo: 80,
    text: ['Nineteen days are left on your card. One more flight keeps everything as it is.'],
    isNote: true,
  },
  {
    brand: 'ostrella',
    kind: 'message',
    subject: 'We kept you a window seat',
    hoursAgo: 200,
    read: true,
    text: [
      'Five stamps make an afternoon tea. Yours is ready whenever you are.',
      'The jam is best on the day it is made.',
    ],
    product: { sku: 'jam', title: 'Quince jam, 200 g', price: 9.5, hasOwnBag: true },
  },
  {
    brand: 'fennmark',
    kind: 'receipt',
    subject: 'Receipt: S$42.80',
    hoursAgo: 49,
    text: [],
    receipt: [
      ['Mangoes, 1.2 kg', 9.6],
      ['Rice noodles', 3.4],
      ['Sesame oil', 8.9],
      ['Everything else', 20.9],
    ],
  },
  {
    brand: 'umaroku',
    kind: 'receipt',
    subject: 'Receipt: S$31.00',
    hoursAgo: 150,
    read: true,
    text: [],
    receipt: [
      ['Black garlic ramen', 17],
      ['Shoyu ramen', 14],
    ],
  },
  {
    brand: 'umaroku',
    kind: 'discover',
    subject: 'How a broth takes eighteen hours',
    hoursAgo: 12,
    // The last one is also a category.
    topics: ['for_you', 'trending', 'long_reads'],
    text: [
      'Bones, water, patience. The rest is knowing when to leave the pot alone.',
      'Our night cook explains what happens at three in the morning.',
    ],
  },
  {
    brand: 'tidewick',
    kind: 'discover',
    subject: 'Five walks for a wet weekend',
    hoursAgo: 30,
    topics: ['new_this_week', 'near_you'],
    countries: ['SG', 'MY', 'ID'],
    text: ['None is longer than three hours, and each ends near something warm.'],
  },
  {
    brand: 'solvara',
    kind: 'discover',
    subject: 'Less, but every day',
    hoursAgo: 52,
    topics: ['for_you', 'new_this_week'],
    text: ['Three steps are enough for most skins. We show which ones to leave out.'],
  },
  {
    brand: 'pagewright',
    kind: 'discover',
    subject: 'Ten short novels for one evening each',
    hoursAgo: 75,
    topics: ['trending', 'your_brands'],
    text: ['All under two hundred pages. Nobody needs to know that you skipped one.'],
  },
  {
    brand: 'cinevane',
    kind: 'discover',
    subject: 'The sound of snow, made with starch',
    film: 'cinevane-reel',
    hoursAgo: 98,
    topics: ['trending', 'your_brands'],
    text: ['A visit to the people who walk, pour and break things for the films you love.'],
  },
  {
    brand: 'bramblepaw',
    kind: 'discover',
    subject: 'What your cat means by that',
    hoursAgo: 120,
    topics: ['for_you'],
    text: ['The slow blink is a compliment. The tail at night is not.'],
  },
  {
    brand: 'strideon',
    kind: 'discover',
    subject: 'Twenty minutes before breakfast',
    hoursAgo: 144,
    topics: ['ending_soon', 'near_you'],
    text: ['No machine, no music, one mat. Free for everybody until the end of the month.'],
  },
  {
    brand: 'umaroku',
    kind: 'discover',
    subject: 'The counter on the sixth street opens again',
    hoursAgo: 160,
    topics: ['new_this_week'],
    countries: ['JP'],
    text: ['Eight stools, one cook, and a line that is worth it.'],
  },
];
