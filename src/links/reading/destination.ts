/**
 * What a link of the app is for: "orvik://<object>/<action>?id=…&cardId=…&masterId=…". It may name less than its
 * screen needs; the records on the phone say the rest.
 */
import { previewScreenOf } from '@/actions/command/invitation';
import { toCardList, toLibrary } from '@/actions/routes';
import type { PlainObject } from '@/core/util/objects';
import { type Card, isCardHeld } from '@/data/records/cards/card';
import { type CardMaster, ORVIK_ID } from '@/data/records/cards/cardMaster';
import type { Place } from '@/data/records/places/place';
import type { Database } from '@/platform/database/types';
import type { NavigationRequest } from '../navigationRequest';
import { createResolvers } from '../target/resolvers';
import { isRecordKind, type LinkWord, type RecordKind, type TabWord } from '../words';
import type { AppLink } from './appLink';

export interface Destination {
  readonly request?: NavigationRequest;
  readonly command?: {
    readonly object: string;
    readonly action: string;
    readonly data: PlainObject;
    /** Where the link has reached the person, as whoever made it has written. */
    readonly through: PlainObject;
  };
  readonly isScanner?: boolean;
  /** What the link names can't be found, which the person has to be told. */
  readonly isGone?: boolean;
}

type Query = AppLink['query'];

const flowType = 'deeplink';
const lead = (request: NavigationRequest): Destination => ({ request: { ...request, flowType } });
const toCard = (params: PlainObject): Destination =>
  lead({ route: 'CardDetail', params: { ...params, morphOnBack: true } });
const toNothing = (): Destination => ({ ...lead(toCardList()), isGone: true });
const toTab = (screen: string): Destination => lead({ route: 'MainApp', params: { screen } });

// --- something on a card

/** What links call them, and where one is found of which only the program is known. */
const OF_PROGRAMS: Partial<Record<RecordKind, 'offer' | 'ticket' | 'reward'>> = {
  offer: 'offer',
  ticket: 'ticket',
  reward: 'reward',
  stamp: 'reward',
};

function toEntity(widgetKind: RecordKind, query: Query, database: Database): Destination {
  const { id, cardId, masterId, templateId } = query;
  const name = OF_PROGRAMS[widgetKind];
  const [best] = !id && masterId && name ? createResolvers(database)[name].findByMasterId(masterId) : [];
  return toCard({ cardId, masterId, entityId: id ?? best?.id, templateId, widgetKind });
}

// --- everything else

const TABS: Readonly<Record<string, string>> = {
  discover: 'Discover',
  wallet: 'Wallet',
  profile: 'Me',
} satisfies Record<TabWord, string>;

/** One that the person has: links outlive cards. */
function findCard({ cardId, masterId }: { cardId?: string | null; masterId?: string }, database: Database) {
  const named = database.objectForPrimaryKey<Card>('Card', cardId ?? '');
  if (named && isCardHeld(named)) return named.id;
  return masterId && createResolvers(database).card.findByMasterId(masterId)[0]?.id;
}

const withCard = (query: Query, database: Database): PlainObject => ({ ...query, cardId: findCard(query, database) });

/** All but what names records; campaigns may say themselves through what they came. */
const extractThrough = ({ id, masterId, templateId, cardId, wkey, ...others }: Query): PlainObject => ({
  type: 'orvik',
  format: 'url',
  touchedAt: new Date().toISOString(),
  ...others,
});

type Read = (query: Query, database: Database) => Destination;

const run =
  (object: string, action: string, read = withCard): Read =>
  (query, database) => ({
    command: { object, action, data: read(query, database), through: extractThrough(query) },
  });

function toPreview({ id = '' }: Query, database: Database): Destination {
  const master = database.objectForPrimaryKey<CardMaster>('CardMaster', id);
  const screen = master && previewScreenOf(master);
  if (screen) return lead(toLibrary(screen, id));
  return master ? lead(toCardList()) : toNothing();
}

/** Without the card or the place the map would be empty. */
function toPlace({ id: placeId, cardId, masterId }: Query, database: Database): Destination {
  const place = database.objectForPrimaryKey<Place>('Place', placeId ?? '');
  const card = findCard({ cardId: cardId ?? place?.cardId, masterId }, database);
  if (!card && (!place || place.deletedAt)) return toNothing();
  return lead({ route: 'PlaceMap', params: { cardId: card, placeId } });
}

/** Object and action as the server and other apps write them. */
const LINKS: Readonly<Record<string, Read>> = {
  'card:to': ({ id, cardId = id, masterId, widget }) => toCard({ cardId, masterId, widgetKey: widget }),
  'card:list': () => lead(toCardList()),
  'widget:to': ({ cardId, masterId, key, wkey, uri }) =>
    toCard({ cardId, masterId, widgetKey: key ?? wkey, navParam: uri && { uri } }),
  'place:to': toPlace,
  // This version has no screens for them, and says so.
  'product:to': (product) => lead({ route: 'Commerce', params: { product } }),
  'brand:to': (brand) => lead({ route: 'Commerce', params: { brand } }),
  'discover:list': () => toTab('Discover'),
  'discover:card': toPreview,
  'card:request': run('card', 'request'),
  'card:add': run('card', 'add'),
  'offer:request': run('offer', 'request'),
  'action:do': run('action', 'remote', ({ id }) => ({ params: { id } })),
  'pay:pay': run('pay', 'preview'),
  'pay:applepay': run('pay', 'preview'),
  'pay:checkout': run('bag', 'open'),
  'pay:setup': () => lead({ route: 'PaymentManagement', params: { masterId: ORVIK_ID } }),
  'order:additems': run('bag', 'additems'),
  'scan:code': () => ({ isScanner: true }),
} satisfies Partial<Record<`${LinkWord}:${string}`, Read>>;

/** Null for a link that this version has no use for. */
export function readDestination({ segments, query }: AppLink, database: Database): Destination | null {
  const [object = '', action = ''] = segments;
  if (isRecordKind(object) && action === 'to') return toEntity(object, query, database);
  // What people share names a message by the end of its template's id.
  if (object === 'message' && action) return toEntity(object, { ...query, templateId: action }, database);
  const key = `${object}:${action}`;
  const read = Object.hasOwn(LINKS, key) ? LINKS[key] : undefined;
  if (read) return read(query, database);
  const tab = Object.hasOwn(TABS, object) ? TABS[object] : undefined;
  return tab ? toTab(tab) : null;
}
