/**
 * Who may run which verb, and what they hear of it. The product may do all. Everybody else may do what stands here, so a
 * verb that nobody has thought of is closed to them.
 *
 * "Codes" are those that the person has just read with the app's own scanner. What else anybody can have written is a
 * link: also a code that the phone's camera has read, and what has waited since. They do what people print codes for:
 * lead, say, invite, give, fill the bag, ask for money, say that somebody is there. They look nothing up, since nobody
 * reads the answer, and undo nothing that people have chosen.
 *
 * A brand's page may do most things, but only with what belongs to its own brand: each verb says what it touches.
 * Whoever comes through several hands is held to the strictest, and whatever only hands commands on is open, since
 * each of them has its own line.
 */
import { isObject } from '@/core/util/objects';
import { isOrvikID } from '@/data/records/cards/cardMaster';
import type { Asker } from './asker';
import type { ActionObject } from './vocabulary';

/** "asked": the person says yes or no first. */
export type Right = 'open' | 'asked';
/** Members of the answer, or all of it. */
export type Told = 'all' | readonly string[];

export interface Rights {
  readonly codes?: Right;
  readonly links?: Right;
  readonly pages?: Right;
  /** Without a word they hear whether it worked, and no more. */
  readonly tells?: Told;
  readonly tellsPages?: Told;
  /** Does more in the product's name than for a code: so it's worth asking the server whether the code is the product's. */
  readonly isMoreForProduct?: true;
}

const OPEN = { codes: 'open', links: 'open', pages: 'open' } as const satisfies Rights;
const ASKED = { codes: 'asked', links: 'asked', pages: 'open' } as const satisfies Rights;
/** At a door, a table or a machine: by a link people are asked whether they are there. */
const THERE = { codes: 'open', links: 'asked', pages: 'open', tellsPages: 'all' } as const satisfies Rights;
const PAGES = { pages: 'open' } as const satisfies Rights;
const TELLS = { pages: 'open', tellsPages: 'all' } as const satisfies Rights;
const OPEN_TELLS = { ...OPEN, tellsPages: 'all' } as const satisfies Rights;
const ASKED_TELLS = { ...ASKED, tellsPages: 'all' } as const satisfies Rights;
/** What it has run answers for itself. */
const HANDS_ON = { ...OPEN, tells: 'all' } as const satisfies Rights;
const PRODUCTS = {} as const satisfies Rights;

/** What the person has chosen, and not from what. "value" is what a later step of a chain reads. */
const BUTTON = ['buttonIndex', 'buttonText', 'dismissed', 'value'];
const OPTION = ['selectedIndex', 'selectedOption', 'dismissed'];
const GRANTED = ['feature', 'granted', 'status', 'dismissed'];
/** The order is the page's own, and only the person knows by which card it is paid. */
const PAID = ['status', 'order.id', 'order.totalPrice', 'order.currency'];
const PHOTOS = ['assets', 'value'];
/** Other cards that rule it out are none of the brand's business. */
const QUALIFIED = [
  'masterId',
  ...['qualified', 'existing', 'join', 'renew', 'upgrade'].map((name) => `qualified.${name}`),
];
/** The network's name and address tell where somebody is. */
const CONNECTED = ['isConnected', 'isInternetReachable', 'connectionType', 'serverConnected'];
/** The text, or what a code of ours on it carries, and not which tag it is. */
const TAG = ['tag.records', 'scanned', 'id', 'payload', 'data', 'via', 'value'];

export const RIGHTS: Readonly<Record<ActionObject, Readonly<Record<string, Rights>>>> = {
  action: { execute: HANDS_ON, remote: HANDS_ON },
  app: { navto: OPEN, colorscheme: TELLS, sync: PAGES, update: OPEN, upgrade: PRODUCTS },
  bag: {
    additems: OPEN_TELLS,
    open: OPEN_TELLS,
    checkin: THERE,
    // Calls a server with whatever the code says.
    from: ASKED_TELLS,
    build: TELLS,
    get: TELLS,
    updateitems: TELLS,
    removeitems: TELLS,
    use: TELLS,
    clear: TELLS,
  },
  card: {
    request: OPEN_TELLS,
    add: OPEN_TELLS,
    // The reasons name the cards that the person has.
    qualified: { pages: 'open', tellsPages: QUALIFIED },
    discover: TELLS,
    clockin: ASKED_TELLS,
    clockout: ASKED_TELLS,
    updateformdata: TELLS,
  },
  communicate: {
    call: OPEN,
    email: OPEN,
    sms: OPEN,
    // Any app can stand behind the address.
    chat: ASKED,
    messaging: { ...OPEN, tellsPages: ['completed', 'cancelled'] },
  },
  engage: {
    dialog: { ...OPEN, tells: OPTION },
    optionsdialog: { ...OPEN, tells: OPTION },
    checkin: OPEN_TELLS,
    next: PAGES,
    auth: { pages: 'open', tellsPages: ['authenticated'] },
    rateapp: PRODUCTS,
    action: HANDS_ON,
    primer: OPEN,
  },
  file: { share: PAGES, download: TELLS, write: TELLS },
  form: {
    validate: TELLS,
    showpicker: TELLS,
    hourssettings: PAGES,
    openinghours: PAGES,
  },
  interact: {
    dialog: { ...OPEN, tells: BUTTON },
    toast: OPEN,
    bottommodal: OPEN_TELLS,
    vibrate: OPEN,
    // In the app's own look people would type their passwords into it.
    inputdialog: TELLS,
    notify: TELLS,
    cancelnotify: TELLS,
    showloading: PAGES,
    hideloading: PAGES,
    // At a till the sound of money says that somebody has paid.
    playsound: PAGES,
  },
  location: {
    checkin: THERE,
    setspot: THERE,
    removespot: ASKED_TELLS,
    navigate: OPEN,
    currentspot: TELLS,
    current: TELLS,
    distance: TELLS,
    duration: TELLS,
    nearestplaces: TELLS,
    address: TELLS,
    position: TELLS,
    at: TELLS,
  },
  // Its door would open for somebody who stands elsewhere.
  machine: { pay: { ...THERE, tellsPages: ['machineId', 'authorized'], isMoreForProduct: true } },
  media: {
    // Not what the server has behind it. What a card says, and a photo, can be sent anywhere by the next step of a link.
    scan: { ...OPEN, tellsPages: ['barcode', 'barcodeType', 'number', 'cancelled', 'value'] },
    barcode: OPEN_TELLS,
    takephoto: { ...OPEN, tellsPages: PHOTOS },
    choosephoto: { pages: 'open', tellsPages: PHOTOS },
    addcalendar: { ...ASKED, tellsPages: ['event.id'] },
    getcalendar: TELLS,
    removecalendar: TELLS,
  },
  message: { request: OPEN_TELLS },
  network: { info: { pages: 'open', tellsPages: CONNECTED } },
  nfc: {
    read: { ...OPEN, tellsPages: TAG },
    write: { pages: 'asked' },
    setpassword: { pages: 'asked' },
    removepassword: { pages: 'asked' },
  },
  offer: { request: OPEN_TELLS, redeem: { ...OPEN_TELLS, isMoreForProduct: true } },
  order: {
    at: THERE,
    card: OPEN_TELLS,
    products: OPEN_TELLS,
    store: OPEN,
    commit: TELLS,
    cancel: TELLS,
  },
  orvikcode: { handle: { ...OPEN, tellsPages: ['handled'] }, decode: TELLS, validate: TELLS },
  pay: {
    preview: { ...OPEN, tellsPages: PAID, isMoreForProduct: true },
    request: { ...OPEN, tellsPages: PAID },
    requestpay: OPEN,
    addvalue: OPEN,
    send: { ...ASKED, tellsPages: PAID },
    // At the counter, on the phone of somebody who works there.
    authorize: { codes: 'open', pages: 'open' },
    getorder: TELLS,
  },
  permissions: {
    request: { pages: 'open', tellsPages: GRANTED },
    ask: { pages: 'open', tellsPages: GRANTED },
    check: { pages: 'open', tellsPages: GRANTED },
  },
  place: { viewmap: OPEN, viewnearest: OPEN },
  remote: {
    do: HANDS_ON,
    api: ASKED_TELLS,
    connect: TELLS,
    send: PAGES,
    close: PAGES,
    clean: PAGES,
  },
  reward: { request: OPEN_TELLS },
  shop: {
    // What is sold is no secret.
    product: { ...OPEN, tells: 'all' },
    variant: { ...OPEN, tells: 'all' },
    pricing: { ...OPEN, tells: 'all' },
    inventory: { ...OPEN, tells: 'all' },
    browse: TELLS,
    search: TELLS,
    filter: TELLS,
    category: TELLS,
    products: TELLS,
    brand: TELLS,
    likebrand: PAGES,
  },
  sync: { all: PAGES, model: PAGES, cache: PAGES },
  system: {
    openapp: ASKED,
    toclipboard: ASKED,
    // Passwords and one-time codes lie there.
    fromclipboard: { pages: 'asked', tellsPages: 'all' },
    settings: PAGES,
    time: TELLS,
    timesync: TELLS,
  },
  track: { event: OPEN, log: PAGES, watch: PAGES },
  web: { open: OPEN },
};

export function rightsOf(object: string, action: string): Rights {
  const verbs = Object.hasOwn(RIGHTS, object) ? RIGHTS[object as ActionObject] : {};
  return (Object.hasOwn(verbs, action) && verbs[action]) || PRODUCTS;
}

const isOfBrand = ({ page }: Asker): boolean => page !== undefined && !isOrvikID(page);

/**
 * Whether any of the commands in a code would do less than the product's own: then it's worth asking the server whether
 * it has the same. Where texts are to be filled, less is known for others.
 */
export function isLessThanProducts(value: unknown, asker: Asker): boolean {
  if (typeof value === 'string') return value.includes('{{');
  if (Array.isArray(value)) return value.some((item) => isLessThanProducts(item, asker));
  if (!isObject(value)) return false;
  const { object, action } = value;
  if (typeof object === 'string' && typeof action === 'string') {
    const rights = rightsOf(object, action.toLowerCase());
    if (rights.isMoreForProduct || rightOf(rights, asker) !== 'open') return true;
  }
  return Object.values(value).some((member) => isLessThanProducts(member, asker));
}

/** Undefined for those who may not. */
export function rightOf({ codes, links, pages }: Rights, asker: Asker = {}): Right | undefined {
  const isJustRead = asker.open === 'code' && !asker.isKept;
  const held = [...(asker.open ? [isJustRead ? codes : links] : []), ...(isOfBrand(asker) ? [pages] : [])];
  if (held.includes(undefined)) return undefined;
  return held.includes('asked') ? 'asked' : 'open';
}

export function toldTo({ tells = [], tellsPages = tells }: Rights, asker: Asker = {}): Told {
  if (asker.open) return tells;
  return isOfBrand(asker) ? tellsPages : 'all';
}
