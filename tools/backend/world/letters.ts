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
  /** On its cover, in place of the brand's picture. */
  showsCard?: boolean;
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
  showsCard: true,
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
    showsCard: true,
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
      'At six in the evening Haruto fills the pot: forty kilos of bones, washed twice, and cold water up to his elbow. For the first hour he only skims. What rises now would make the broth grey tomorrow.',
      'At ten the last guests go and the flame goes up. A broth turns white because it boils hard, and hard means all night. Haruto stirs every quarter of an hour, or the bones at the bottom burn.',
      'At three in the morning it smells of nothing at all. “That is when new cooks get nervous and add salt,” he says. He adds water instead, drinks a coffee, and waits. An hour later the smell is back, rounder than before.',
      'At noon he strains it, tastes one spoon, and goes home. The first bowl is served before he is asleep.',
    ],
  },
  {
    brand: 'tidewick',
    kind: 'discover',
    subject: 'Five walks for a wet weekend',
    hoursAgo: 30,
    topics: ['new_this_week', 'near_you'],
    countries: ['SG', 'MY', 'ID'],
    text: [
      'None is longer than three hours, and each ends near something warm.',
      '1. Along the reservoir, on boards over the water. Two hours, and a noodle stall at the gate.',
      '2. Up the fort hill under the old figs, which keep off more rain than an umbrella. One hour.',
      '3. The mangroves at low tide. Go slowly: the mudskippers come out when nobody moves. Ninety minutes.',
      '4. The railway path from the iron bridge to the old station. Three hours, flat all the way.',
      '5. The harbour wall at dusk, when the ferries put on their lights. One hour, then soup.',
      'Wear shoes that may get wet, and keep a dry pair of socks in the bag. Nothing else matters as much.',
    ],
  },
  {
    brand: 'solvara',
    kind: 'discover',
    subject: 'Less, but every day',
    hoursAgo: 52,
    topics: ['for_you', 'new_this_week'],
    text: [
      'Three steps are enough for most skins. We show which ones to leave out.',
      'Keep the cleanser, once a day, in the evening. Water is enough in the morning.',
      'Keep the cream, on skin that is still a little damp. It has less to do then, and you need half of it.',
      'Keep the sunscreen, also when it rains. It does more against lines than everything else on the shelf.',
      'Leave out the toner, the second serum and whatever tingles. If your skin is calmer after two weeks, you have found your answer.',
    ],
  },
  {
    brand: 'pagewright',
    kind: 'discover',
    subject: 'Ten short novels for one evening each',
    hoursAgo: 75,
    topics: ['trending', 'your_brands'],
    text: [
      'All under two hundred pages. Nobody needs to know that you skipped one.',
      'For a train: a lighthouse keeper who writes to the wrong address for thirty years, and one who answers.',
      'For a rainy Sunday: three sisters, one piano, and the week in which it has to be sold.',
      'For when you can’t sleep: a baker’s diary in which nothing happens, wonderfully.',
      'For a long bath: a detective who has retired, and a parrot who has not.',
      'The other six lie on the table at the door of each of our shops, with a note from whoever loved them. Read the first page standing up. If you sit down for the second, it is yours.',
    ],
  },
  {
    brand: 'cinevane',
    kind: 'discover',
    subject: 'The sound of snow, made with starch',
    film: 'cinevane-reel',
    hoursAgo: 98,
    topics: ['trending', 'your_brands'],
    text: [
      'A visit to the people who walk, pour and break things for the films you love.',
      'The room looks like a cellar that somebody forgot to clear: forty pairs of shoes, a car door without a car, a bath full of gravel. Ines calls it her orchestra.',
      'Real snow makes no sound that a microphone likes. So she fills a leather glove with corn starch and presses it in the rhythm of the steps on the screen. It creaks as we all remember snow.',
      'A broken bone is celery. A fire is a plastic bag, opened slowly. A kiss is her own forearm, and she would rather not be filmed.',
      'For “Harbour of Glass” she has walked eleven kilometres on the spot. Listen to the last scene: the steps on the pier are hers, and so is the silence after them.',
    ],
  },
  {
    brand: 'bramblepaw',
    kind: 'discover',
    subject: 'What your cat means by that',
    hoursAgo: 120,
    topics: ['for_you'],
    text: [
      'The slow blink is a compliment. The tail at night is not.',
      'The slow blink says: I could look away, and nothing would happen to me. Blink back as slowly, and you have answered.',
      'A tail that stands up with a bent tip is a greeting. One that beats on the floor means that you have two more strokes, perhaps one.',
      'Kneading is a memory of milk, and has nothing to do with your new pullover. Whatever falls off the table was a question: are you watching?',
      'And if she sits with her back to you, don’t be hurt. That is the side that she guards least.',
    ],
  },
  {
    brand: 'strideon',
    kind: 'discover',
    subject: 'Twenty minutes before breakfast',
    hoursAgo: 144,
    topics: ['ending_soon', 'near_you'],
    text: [
      'No machine, no music, one mat. Free for everybody until the end of the month.',
      'Five minutes to wake up: roll the shoulders, circle the hips, bend down as far as you like to.',
      'Ten minutes of work: squats, planks and lunges, forty seconds each, with twenty to breathe. Two rounds.',
      'Five minutes on the floor. Most people want to leave these out. They are the reason why you come back tomorrow.',
      'We meet at seven in front of each of our shops. Bring a towel. Breakfast is your own affair.',
    ],
  },
  {
    brand: 'umaroku',
    kind: 'discover',
    subject: 'The counter on the sixth street opens again',
    hoursAgo: 160,
    topics: ['new_this_week'],
    countries: ['JP'],
    text: [
      'Eight stools, one cook, and a line that is worth it.',
      'The old counter has been planed and has its dents back, since nobody wanted it without them. There is one soup a day. It is written on the door, and when the door is shut, it was good.',
      'Come before noon or after two. Members may have their place kept in the app while they walk around the block.',
    ],
  },
];
