/** What the brands write: messages and receipts to their members, and the Discover feed. */
import { WORLD_ORIGIN } from '../http/origin';
import { BRANDS, type BrandKey } from './brands';
import { merchantId } from './cardMasters';
import { DAY, HOUR, iso, type WorldRow, worldId } from './ids';
import { textPage } from './page';
import { cardId, personId } from './people';
import { picture } from './pictures';

interface Letter {
  brand: BrandKey;
  subject: string;
  kind: 'message' | 'receipt' | 'discover';
  hoursAgo: number;
  read?: boolean;
  /** Sections of the Discover feed. */
  topics?: readonly string[];
  text: readonly string[];
}

const LETTERS: readonly Letter[] = [
  {
    brand: 'morrowbean',
    kind: 'message',
    subject: 'The Huila harvest is in',
    hoursAgo: 5,
    text: [
      'It smells of red apples and a little of rain. We roasted the first sacks this morning.',
      'Taste it from tomorrow at every bar. Members get the first cup.',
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
  },
  {
    brand: 'aerolune',
    kind: 'message',
    subject: 'Your wing turns silver again',
    hoursAgo: 80,
    read: true,
    text: ['Nineteen days are left on your card. One more flight keeps everything as it is.'],
  },
  {
    brand: 'ostrella',
    kind: 'message',
    subject: 'We kept you a window seat',
    hoursAgo: 200,
    read: true,
    text: ['Five stamps make an afternoon tea. Yours is ready whenever you are.'],
  },
  {
    brand: 'fennmark',
    kind: 'receipt',
    subject: 'Receipt: S$ 42.80',
    hoursAgo: 49,
    text: [
      'Mangoes, 1.2 kg: 9.60',
      'Rice noodles: 3.40',
      'Sesame oil: 8.90',
      'Everything else: 20.90',
      'Total: S$ 42.80',
    ],
  },
  {
    brand: 'umaroku',
    kind: 'receipt',
    subject: 'Receipt: S$ 31.00',
    hoursAgo: 150,
    read: true,
    text: ['Black garlic ramen: 17.00', 'Shoyu ramen: 14.00', 'Total: S$ 31.00'],
  },
  {
    brand: 'umaroku',
    kind: 'discover',
    subject: 'How a broth takes eighteen hours',
    hoursAgo: 12,
    topics: ['for_you', 'trending'],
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
];

const idOf = (letter: Letter): string => worldId('message', letter.brand, letter.subject);
const page = (letter: Letter, part: string) => ({
  html: `${WORLD_ORIGIN}/pages/${idOf(letter)}/${part}.html`,
  resources: [{ uri: picture(`${letter.brand}-hero`), shared: false }],
  param: {},
});

function message(letter: Letter, today: number): WorldRow {
  const owner = letter.kind === 'discover' ? null : personId('mira');
  const sent = iso(today - letter.hoursAgo * HOUR);
  const row = {
    id: idOf(letter),
    _model: 'message',
    templateId: worldId('template', letter.brand, letter.subject),
    subject: letter.subject,
    preview: picture(`${letter.brand}-hero`),
    kind: letter.kind,
    sender: { id: merchantId(letter.brand), name: BRANDS[letter.brand].name, logo: picture(`${letter.brand}-logo`) },
    cover: page(letter, 'cover'),
    body: page(letter, 'body'),
    globalize: { default: 'en', t: {} },
    when: { sent, issued: sent, received: sent, ...(letter.read ? { viewed: sent } : {}) },
    tags: {
      system: letter.topics ?? [],
      category: letter.kind === 'discover' ? BRANDS[letter.brand].categories : [],
      keyword: [],
      user: [],
    },
    personalize: { relevanceScore: Math.round(100 - letter.hoursAgo / 3) },
    merchantId: merchantId(letter.brand),
    purgeTime: iso(today + 365 * DAY),
    visible: true,
    ...(owner ? { personId: owner, cardId: cardId('mira', letter.brand) } : {}),
  };
  return { owner, row };
}

export const messages = (today: number): WorldRow[] => LETTERS.map((letter) => message(letter, today));

const COVER_STYLE = `.cover{position:relative}.cover h1{position:absolute;left:0;right:0;bottom:0;margin:0;padding:64px 20px 18px;color:#fff;background:linear-gradient(#0000,#000a)}`;

/** The page of a message's cover or body; nothing for a message that nobody wrote. */
export function messagePage(id: string, part: string): string | null {
  const letter = LETTERS.find((candidate) => idOf(candidate) === id);
  if (!letter) return null;
  const hero = `<img src="${picture(`${letter.brand}-hero`)}" alt="">`;
  const paragraphs = letter.text.map((text) => `<p>${text}</p>`).join('');
  const content =
    part === 'cover'
      ? `<div class="cover">${hero}<h1>${letter.subject}</h1></div>`
      : `${hero}<main><h1>${letter.subject}</h1>${paragraphs}</main>`;
  return textPage(letter.subject, content, COVER_STYLE);
}
