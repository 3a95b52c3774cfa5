/** The brands' letters as messages on the cards of their members, and the pages that they consist of. */
import type { PlainObject } from '@/core/util/objects';
import { WORLD_ORIGIN } from '../http/origin';
import { webPage } from '../web/webPage';
import { BRANDS } from './brands';
import { DAY, HOUR, iso, type WorldRow, worldId } from './ids';
import { LETTERS, type Letter, type SenderKey, WELCOME } from './letters';
import { personId } from './people';
import { picture } from './pictures';

/** Covers are drawn in this size and grow with the phone. */
const COVER = { width: 360, height: 240 };

export const money = (amount: unknown): string => `S$${Number(amount).toFixed(2)}`;

const ground = (background: string) => ({ background });
export const RECEIPT_STYLE = { dimension: COVER, style: { light: ground('#f4f1ec'), dark: ground('#23201c') } };

const OWN = { name: 'Orvik', color: '#4A3A14', darkColor: '#FFC862', categories: [] } as const;
const senderOf = (key: SenderKey) => (key === 'orvik' ? OWN : BRANDS[key]);

const heroOf = ({ brand }: Letter): string => `${brand}-hero`;
const coverOf = (letter: Letter): string => (letter.showsCard ? `${letter.brand}-card` : heroOf(letter));
const idOf = (letter: Letter): string => worldId('message', letter.brand, letter.subject);
export const pageAddress = (id: string, part: string, language = ''): string =>
  `${WORLD_ORIGIN}/pages/${id}/${part}${language && `.${language}`}.html`;

const shared = (name: string) => ({ uri: `${WORLD_ORIGIN}/shared/${name}`, shared: true });
export const SHARED_FILES = ['base.css', 'orvik.js'].map(shared);

function pagesOf(letter: Letter, language = '') {
  const own = (name: string) => (letter.receipt ? [] : [{ uri: picture(name), shared: false }]);
  const { color } = senderOf(letter.brand);
  const param = letter.receipt
    ? RECEIPT_STYLE
    : { dimension: COVER, style: { light: ground(color), dark: ground(color) } };
  return {
    cover: { html: pageAddress(idOf(letter), 'cover', language), resources: own(coverOf(letter)), param },
    ...(!letter.isNote && {
      body: {
        html: pageAddress(idOf(letter), 'body', language),
        resources: [...SHARED_FILES, ...own(heroOf(letter))],
        param: {},
      },
    }),
  };
}

/** What a letter sells goes into the card's bag, or into one of its own. */
function sellingOf({ product }: Letter, id: string): PlainObject {
  if (!product) return {};
  if (!product.hasOwnBag) return { options: { bag: { name: 'counter' } } };
  return { localStates: { bag: { name: `message-${id}`, items: [], currency: { code: 'SGD', precision: 2 } } } };
}

function message(letter: Letter, today: number): WorldRow {
  const id = idOf(letter);
  const owner = letter.kind === 'discover' ? null : personId('mira');
  const sent = iso(today - letter.hoursAgo * HOUR);
  const translations = Object.entries(letter.translations ?? {}).map(([language, { subject }]) => [
    language,
    { subject, ...pagesOf(letter, language) },
  ]);
  const row = {
    id,
    _model: 'message',
    templateId: worldId('template', letter.brand, letter.subject),
    subject: letter.subject,
    preview: letter.film
      ? `${WORLD_ORIGIN}/images/${letter.film}.webm`
      : letter.receipt
        ? ''
        : picture(coverOf(letter)),
    kind: letter.kind,
    sender: {
      id: worldId('merchant', letter.brand),
      name: senderOf(letter.brand).name,
      logo: picture(`${letter.brand}-logo`),
    },
    body: { html: '', resources: [], param: {} },
    ...pagesOf(letter),
    globalize: { default: 'en', t: Object.fromEntries(translations) },
    when: {
      sent,
      issued: sent,
      received: sent,
      rsrcUpdated: sent,
      ...(letter.read ? { seen: sent, viewed: sent } : {}),
    },
    tags: {
      system: letter.topics ?? [],
      category: letter.kind === 'discover' ? senderOf(letter.brand).categories : [],
      keyword: [],
      user: [],
    },
    personalize: owner ? { name: 'Mira' } : { relevanceScore: Math.round(100 - letter.hoursAgo / 3) },
    merchantId: worldId('merchant', letter.brand),
    purgeTime: iso(today + 365 * DAY),
    visible: true,
    createdAt: sent,
    ...sellingOf(letter, id),
    ...(owner ? { personId: owner, cardId: worldId('card', 'mira', letter.brand) } : {}),
    // For the server alone: the feed of a person holds what their country is told.
    countries: letter.countries,
    ...(letter.receipt && { lines: letter.receipt, methods: ['card'] }),
  };
  return { owner, row };
}

export const messages = (today: number): WorldRow[] =>
  [...LETTERS, { ...WELCOME, hoursAgo: 400 * 24, read: true }].map((letter) => message(letter, today));

/** With the app's own card of somebody new. */
export function welcomeLetter(owner: string, card: string): WorldRow['row'] {
  const { row } = message(WELCOME, Date.now());
  return { ...row, id: worldId('message', owner, WELCOME.subject), personId: owner, cardId: card, personalize: {} };
}

/** The page of a message's cover or body, in a language of its own after a dot; nothing for receipts and what nobody wrote. */
export function messagePage(id: string, name: string): string | null {
  const letter = [...LETTERS, WELCOME].find((candidate) => idOf(candidate) === id);
  if (!letter || letter.receipt) return null;
  const [part = '', language = ''] = name.split('.');
  const { name: brand, color, darkColor } = senderOf(letter.brand);
  const { subject, text } = letter.translations?.[language] ?? letter;
  const { question = '', product } = letter;
  const values = {
    subject,
    brand,
    color,
    darkColor,
    hero: `${part === 'cover' ? coverOf(letter) : heroOf(letter)}.webp`,
    question,
    text: text.join('\n\n'),
  };
  const goods = product && {
    sku: product.sku,
    title: product.title,
    price: product.price,
    shown: money(product.price),
    picture: picture(heroOf(letter)),
  };
  const note = letter.isNote ? text.join(' ') : '';
  const page =
    part === 'cover' ? webPage('letter-cover', { ...values, note }) : webPage('letter', { ...values, ...goods });
  return language ? page.replace('lang="en"', `lang="${language}"`) : page;
}
