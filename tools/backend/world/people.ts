/** Who lives in the invented world, and what they carry. */
import { BRANDS, type Brand, type BrandKey } from './brands';
import { CUSTOM_CARD, masterId, ORVIK_ID } from './cardMasters';
import { DAY, iso, type WorldRow, worldId } from './ids';
import { digits, memberNumber } from './numbers';

interface Person {
  givenName: string;
  familyName: string;
  countryCode: string;
  number: string;
  country: string;
  birth: { year: number; month: number; day: number };
  /** Someone a brand has sent a card to, who has not signed in yet, is not registered. */
  registered: boolean;
  cards: readonly BrandKey[];
}

/** The numbers are the usual examples of their countries' forms. */
export const PEOPLE = {
  mira: {
    givenName: 'Mira',
    familyName: 'Tan',
    countryCode: '65',
    number: '81234567',
    country: 'SG',
    birth: { year: 1994, month: 5, day: 17 },
    registered: true,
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
    cards: ['umaroku', 'strideon', 'tidewick', 'morrowbean'],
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
    fullName: `${person.givenName} ${person.familyName}`,
    name: { displayAs: 'givenName,familyName' },
    gender: key === 'mira' ? 'f' : 'm',
    emailList: [{ id: worldId('email', key), address: `${key}@mail.example`, type: 'personal', valid: true }],
    dateList: [{ id: worldId('birth', key), name: 'birth', ...person.birth }],
    brands: { favorites: [], nointerest: [], recommend: [] },
    products: { favorites: [], viewed: [] },
    registeredAt: iso(today - 400 * DAY),
  };
  const phoneList = [{ ...phone, type: 'mobile', lineType: 'mobile', valid: true }];
  return { owner: id, row: { id, _model: 'person', phoneList, addressList: [], ...(person.registered ? known : {}) } };
}

function card(key: PersonKey, person: Person, brandKey: BrandKey, index: number, today: number): WorldRow {
  const brand: Brand = BRANDS[brandKey];
  const seed = `${key} ${brandKey}`;
  const number = memberNumber(seed, brand.barcode, brand.numberFormat);
  const joined = iso(today - (40 + index * 37) * DAY);
  const row = {
    id: cardId(key, brandKey),
    _model: 'card',
    masterId: masterId(brandKey),
    personId: personId(key),
    number,
    barcode: number,
    barcodeType: brand.barcode,
    displayName: person.registered ? `${person.givenName} ${person.familyName}` : '',
    state: person.registered ? 'active' : 'pending',
    preIssued: !person.registered,
    imageIndex: 0,
    startTime: joined,
    ...(brandKey === 'aerolune' ? { endTime: iso(today + 19 * DAY) } : {}),
    when: person.registered
      ? { issued: joined, notified: joined, accepted: joined, registered: joined, activated: joined }
      : { issued: joined },
    ...(brand.managed ? { flow: { steps: ['register', 'done'], at: person.registered ? 1 : 0 } } : {}),
    ...(brand.giftValues
      ? { storedValue: { balance: 36.5, currency: { code: 'SGD', symbol: 'S$', precision: 2 } } }
      : {}),
    _lastUsed: iso(today - index * DAY),
  };
  return { owner: personId(key), row };
}

function ownCards(key: PersonKey, today: number): WorldRow[] {
  const owner = personId(key);
  const shared = { _model: 'card', personId: owner, state: 'active', imageIndex: 0, startTime: iso(today - 400 * DAY) };
  const library = {
    number: digits(`${key} library`, 10),
    barcodeType: 'CODE128',
    displayName: 'City Library',
    imageIndex: 2,
  };
  return [
    {
      owner,
      row: {
        ...shared,
        id: worldId('card', key, 'orvik'),
        masterId: ORVIK_ID,
        number: digits(`${key} orvik`, 12),
        barcodeType: 'QRCODE',
      },
    },
    {
      owner,
      row: {
        ...shared,
        ...library,
        id: worldId('card', key, 'library'),
        masterId: CUSTOM_CARD,
        barcode: library.number,
      },
    },
  ];
}

function preferences(key: PersonKey, person: Person): WorldRow {
  const regions = [{ type: 'country', name: person.country, country: person.country }];
  const row = {
    id: worldId('usersettings', key),
    _model: 'usersettings',
    bioAuth: true,
    discover: { cards: true, regions },
    card: { view: 'big' },
  };
  return { owner: personId(key), row };
}

export function people(today: number): WorldRow[] {
  return (Object.keys(PEOPLE) as PersonKey[]).flatMap((key) => {
    const person: Person = PEOPLE[key];
    const account = {
      id: worldId('account', key),
      _model: 'account',
      personId: personId(key),
      mobile: person.countryCode + person.number,
    };
    return [
      { owner: personId(key), row: account },
      profile(key, person, today),
      ...person.cards.map((brand, index) => card(key, person, brand, index, today)),
      ...(person.registered ? [...ownCards(key, today), preferences(key, person)] : []),
    ];
  });
}
