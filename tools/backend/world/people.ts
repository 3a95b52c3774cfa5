/** Who lives in the invented world, and what they carry. */
import { cardCredentials, widgetsWithKeys } from '../cardTokens';
import { BRANDS, type BrandKey } from './brands';
import {
  accepted,
  ended,
  giftOfPriya,
  type Holding,
  hidden,
  invited,
  invitedByKenji,
  inviting,
  loaded,
  outdated,
  passingOn,
  pinned,
  toGive,
  toPay,
} from './holdings';
import { DAY, iso, type WorldRow, worldId } from './ids';
import { STAFF } from './programmes/presence';
import { brandCard, libraryCard, memberCard, preferences } from './wallet';

interface Person {
  givenName: string;
  familyName: string;
  countryCode: string;
  number: string;
  country: string;
  birth: { year: number; month: number; day: number };
  /** Someone a brand has sent a card to, who has not signed in yet, is not registered. */
  registered: boolean;
  cards: readonly (BrandKey | Holding)[];
  /** Nothing but the product's own card and these. */
  withoutOwnCards?: boolean;
  /** A little more than one unless given. */
  yearsWithUs?: number;
  /** In the order in which it is shown; none where nobody was asked. */
  displayAs?: string | null;
  /** After the first one. */
  moreEmails?: readonly string[];
  addresses?: ReadonlyArray<Readonly<Record<string, string>>>;
}

/** The numbers are the usual examples of their countries' forms. */
const PEOPLE = {
  mira: {
    givenName: 'Mira',
    familyName: 'Tan',
    countryCode: '65',
    number: '81234567',
    country: 'SG',
    birth: { year: 1994, month: 5, day: 17 },
    registered: true,
    yearsWithUs: 3,
    cards: [
      'morrowbean',
      'umaroku',
      'cinevane',
      'fennmark',
      'aerolune',
      'pixelyard',
      'pagewright',
      'bramblepaw',
      'ostrella',
    ],
  },
  kenji: {
    givenName: 'Kenji',
    familyName: 'Arai',
    countryCode: '81',
    number: '9012345678',
    country: 'JP',
    birth: { year: 1987, month: 11, day: 3 },
    registered: true,
    yearsWithUs: 12,
    moreEmails: ['arai@office.example'],
    addresses: [
      {
        type: 'home',
        house: '3-8',
        street: 'Minato-dori',
        level: '2',
        unit: '201',
        city: 'Yokohama',
        postCode: '231-0001',
        country: 'JP',
        formatted: '3-8 Minato-dori 2F 201, Yokohama 231-0001',
        short: '3-8 Minato-dori',
      },
    ],
    cards: [{ brand: 'umaroku', change: inviting }, { brand: 'strideon', holder: STAFF }, 'tidewick', 'morrowbean'],
  },
  /** Has just begun: the product's own card is the only one. */
  sora: {
    givenName: 'Sora',
    familyName: 'Kim',
    countryCode: '82',
    number: '1020000000',
    country: 'KR',
    birth: { year: 2001, month: 2, day: 28 },
    registered: true,
    cards: [],
    withoutOwnCards: true,
  },
  /** Has a Chinese name, and was never asked for its order. Only her own kinds of cards: she may go at any time. */
  xiaoming: {
    givenName: '小明',
    familyName: '王',
    countryCode: '886',
    number: '912345678',
    country: 'TW',
    birth: { year: 1992, month: 8, day: 8 },
    registered: true,
    displayAs: null,
    cards: [],
  },
  /** Has something to do on every card. */
  emil: {
    givenName: 'Emil',
    familyName: 'Brandt',
    countryCode: '49',
    number: '15123456789',
    country: 'DE',
    birth: { year: 1978, month: 9, day: 9 },
    registered: true,
    cards: [
      { brand: 'kettlewren', change: invited },
      { brand: 'quillfin', change: accepted },
      { brand: 'lanternhall', change: toPay },
      { brand: 'pedalisk', change: (today) => ({ ...toPay(today), ...ended(today) }) },
      { brand: 'pixelyard', change: toGive('share') },
      { brand: 'pixelyard', name: 'second', change: toGive('shareoruse') },
      { brand: 'driftline', change: outdated },
    ],
    withoutOwnCards: true,
  },
  /** Carries so many cards that they are sorted into categories. */
  priya: {
    givenName: 'Priya',
    familyName: 'Raman',
    countryCode: '65',
    number: '91234567',
    country: 'SG',
    birth: { year: 1990, month: 12, day: 1 },
    registered: true,
    cards: [
      'morrowbean',
      { brand: 'umaroku', change: loaded },
      { brand: 'ostrella', change: pinned },
      'quillfin',
      { brand: 'quillfin', name: 'second' },
      'fennmark',
      'sundryfox',
      { brand: 'sundryfox', name: 'second' },
      'pagewright',
      'strideon',
      { brand: 'pixelyard', change: passingOn },
      { brand: 'pixelyard', name: 'second' },
      'needlegroove',
      { brand: 'tidewick', change: ended },
      'glimmerfold',
      'thimbleroot',
      'hobnail',
      'owlet',
      'aerolune',
      'driftline',
      'bramblepaw',
      'verdelle',
      { brand: 'solvara', change: hidden },
    ],
  },
  /** Has commands and invitations waiting, and lacks the cards that they need. */
  noor: {
    givenName: 'Noor',
    familyName: 'Aziz',
    countryCode: '60',
    number: '123456789',
    country: 'MY',
    birth: { year: 1985, month: 7, day: 21 },
    registered: true,
    cards: [
      'ostrella',
      'morrowbean',
      'cinevane',
      { brand: 'umaroku', change: invitedByKenji },
      { brand: 'pixelyard', change: giftOfPriya },
      { brand: 'pagewright', change: hidden },
      { brand: 'tidewick', change: ended },
    ],
  },
  /** Has offers and tickets for every way of using one. */
  lina: {
    givenName: 'Lina',
    familyName: 'Wirawan',
    countryCode: '62',
    number: '8123456789',
    country: 'ID',
    birth: { year: 1996, month: 4, day: 2 },
    registered: true,
    cards: ['morrowbean', 'cinevane', { brand: 'pagewright', change: hidden }],
    withoutOwnCards: true,
  },
  newcomer: {
    givenName: '',
    familyName: '',
    countryCode: '852',
    number: '51234567',
    country: 'HK',
    birth: { year: 1999, month: 1, day: 1 },
    registered: false,
    cards: ['morrowbean'],
  },
} as const satisfies Record<string, Person>;

export type PersonKey = keyof typeof PEOPLE;

export const personId = (key: PersonKey): string => worldId('person', key);
export const mobileOf = (key: PersonKey): string => `+${PEOPLE[key].countryCode} ${PEOPLE[key].number}`;
export const cardId = (person: PersonKey, brand: BrandKey): string => worldId('card', person, brand);

const genderOf = (key: PersonKey): string => (key === 'mira' ? 'f' : 'm');
const emailOf = (key: PersonKey): string => `${key}@mail.example`;

const nameOf = ({ givenName, familyName, displayAs }: Person): string =>
  displayAs === null ? familyName + givenName : `${givenName} ${familyName}`.trim();

function profile(key: PersonKey, person: Person, today: number): WorldRow {
  const id = personId(key);
  const fullNumber = person.countryCode + person.number;
  const phone = {
    id: worldId('phone', key),
    fullNumber,
    countryCode: person.countryCode,
    number: person.number,
    regionCode: person.country,
  };
  const known = {
    givenName: person.givenName,
    familyName: person.familyName,
    fullName: nameOf(person),
    ...(person.displayAs !== null && { name: { displayAs: person.displayAs ?? 'givenName,familyName' } }),
    gender: genderOf(key),
    emailList: [emailOf(key), ...(person.moreEmails ?? [])].map((address) => ({
      id: worldId('email', address),
      address,
      type: address === emailOf(key) ? 'personal' : 'work',
      valid: true,
    })),
    dateList: [{ id: worldId('birth', key), name: 'birth', ...person.birth }],
    brands: { favorites: [], nointerest: [], recommend: [] },
    products: { favorites: [], viewed: [] },
    registeredAt: iso(today - (person.yearsWithUs ?? 1) * 366 * DAY - 30 * DAY),
    addressList: (person.addresses ?? []).map((address, at) => ({
      id: worldId('address', key, String(at)),
      ...address,
      optIn: true,
      valid: true,
    })),
  };
  const phoneList = [{ ...phone, type: 'mobile', lineType: 'mobile', valid: true }];
  return { owner: id, row: { id, _model: 'person', phoneList, addressList: [], ...(person.registered ? known : {}) } };
}

export function people(today: number): WorldRow[] {
  return (Object.keys(PEOPLE) as PersonKey[]).flatMap((key) => {
    const person: Person = PEOPLE[key];
    const id = personId(key);
    const account = {
      id: worldId('account', key),
      _model: 'account',
      personId: id,
      mobile: person.countryCode + person.number,
    };
    const name = nameOf(person);
    const { familyName, givenName, birth } = person;
    const contact = { mobile: account.mobile, email: emailOf(key), emailOptIn: true };
    const answers = { familyName, givenName, gender: genderOf(key), birth, ...contact, policy: true };
    const holder = { id, seed: key, name, isMember: person.registered, answers };
    const own = person.registered
      ? [
          memberCard(id, key, today - 400 * DAY),
          ...(person.withoutOwnCards ? [] : [libraryCard(id, key, today - 400 * DAY)]),
          preferences(key, person.country),
        ]
      : [];
    const cards = person.cards.map((card, index) => {
      const holding = typeof card === 'string' ? { brand: card } : card;
      const row = brandCard(holder, holding, BRANDS[holding.brand], index, today);
      const widgets = widgetsWithKeys(row.id, BRANDS[holding.brand].widgets);
      return { ...row, widgets, credentials: cardCredentials(row.id, holding.holder) };
    });
    return [
      { owner: id, row: account },
      profile(key, person, today),
      ...[...cards, ...own].map((row) => ({ owner: id, row })),
    ];
  });
}
