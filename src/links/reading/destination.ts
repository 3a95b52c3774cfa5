/**
 * What a link of the app is for: "orvik://<object>/<action>?id=…&cardId=…&masterId=…". It may name less than its
 * screen needs; the records on the phone say the rest.
 */
import { previewScreenOf } from '@/actions/command/invitation';
import { toCardList, toLibrary } from '@/actions/routes';
import { type PlainObject, parseJson } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, ORVIK_ID } from '@/data/records/cards/cardMaster';
import { type Message, MessageQuery } from '@/data/records/message';
import type { Offer } from '@/data/records/offers/offer';
import { OfferQuery } from '@/data/records/offers/offerQuery';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import type { Place } from '@/data/records/places/place';
import type { Reward } from '@/data/records/rewards/reward';
import { RewardQuery } from '@/data/records/rewards/rewardQuery';
import type { Database, Stored } from '@/platform/database/types';
import { findCardOfProgram, isRecordKind, RECORDS_OF } from '../heldCards';
import type { NavigationRequest } from '../navigationRequest';
import type { AppLink } from './appLink';

/** A record that the phone lacks: it may be on its way. */
interface Missing {
  readonly type: 'Offer' | 'Reward' | 'Message';
  readonly id?: string;
}

export interface Destination {
  readonly request?: NavigationRequest;
  readonly command?: { readonly object: string; readonly action: string; readonly data: PlainObject };
  readonly isScanner?: boolean;
  readonly missing?: Missing;
}

type Query = AppLink['query'];

const flowType = 'deeplink';
const lead = (request: NavigationRequest): Destination => ({ request: { ...request, flowType } });
const toCard = (params: PlainObject): Destination =>
  lead({ route: 'CardDetail', params: { ...params, morphOnBack: true } });
const toTab = (screen: string): Destination => lead({ route: 'MainApp', params: { screen } });

// --- something on a card

interface Entity {
  readonly id: string;
  readonly cardId: string | null;
  readonly kind?: string | null;
  readonly deletedAt?: Date | null;
}

/** Of several, one that is still good for something. */
function findOfProgram(database: Database, type: 'Offer' | 'Reward', masterId: string): Entity | undefined {
  const { shown, open } = type === 'Offer' ? OfferQuery : RewardQuery;
  const now = new Date();
  const given = database.objects<Offer | Reward>(type).filtered('masterId == $0', masterId).filtered(shown, now);
  return given.filtered(open, now)[0] ?? given[0];
}

/** Links that people share end a template's id after so many letters. */
const findOfTemplate = (database: Database, template: string): Stored<Message> | undefined =>
  database
    .objects<Message>('Message')
    .filtered(MessageQuery.shown, new Date())
    .find(({ templateId }) => templateId.endsWith(template));

function findEntity(database: Database, type: 'Offer' | 'Reward' | 'Message', query: Query): Entity | undefined {
  const { id, masterId, templateId } = query;
  if (id) return database.objectForPrimaryKey<Entity>(type, id) ?? undefined;
  if (type === 'Message') return templateId ? findOfTemplate(database, templateId) : undefined;
  return masterId ? findOfProgram(database, type, masterId) : undefined;
}

/** A ticket is an offer, and a receipt a message; each has a widget of its own. */
const widgetOf = (object: string, { kind }: Partial<Entity> = {}): string =>
  kind === OfferKind.TICKET || kind === 'receipt' ? kind : object;

function toEntity(object: keyof typeof RECORDS_OF, query: Query, database: Database): Destination {
  const type = RECORDS_OF[object];
  const entity = findEntity(database, type, query);
  const { id, masterId, templateId } = query;
  const cardId = entity?.cardId ?? query.cardId;
  // Of what is gone, the others of its kind are next to it.
  const entityId = entity?.deletedAt ? undefined : (entity?.id ?? id);
  // Brands call their widgets as they like; the kind finds one, too.
  const widgetKind = widgetOf(object, entity);
  const found = toCard({ cardId, masterId, entityId, widgetKey: widgetKind, widgetKind });
  if (entity && entityId && !cardId && type === 'Message')
    return lead({ route: 'MessageScreen', params: { messageId: entity.id } });
  const isFound = entity || !(id || templateId);
  return isFound ? found : { ...found, missing: { type, id } };
}

// --- everything else

const TABS: Readonly<Record<string, string>> = { discover: 'Discover', wallet: 'Wallet', profile: 'Me' };

/** One that the person has: links outlive cards. */
function findCard({ cardId, masterId }: { cardId?: string | null; masterId?: string }, database: Database) {
  const named = database.objectForPrimaryKey<Card>('Card', cardId ?? '');
  if (named && !named.deletedAt && !named.hiddenAt) return named.id;
  return masterId && findCardOfProgram(database, masterId);
}

const withCard = (query: Query, database: Database): PlainObject => {
  const { items, ...others } = query;
  return {
    ...others,
    cardId: findCard(query, database),
    ...(items && { items: parseJson(items) ?? items }),
  };
};

type Read = (query: Query, database: Database) => Destination;

const run =
  (object: string, action: string): Read =>
  (query, database) => ({ command: { object, action, data: withCard(query, database) } });

function toPreview({ id = '' }: Query, database: Database): Destination {
  const master = database.objectForPrimaryKey<CardMaster>('CardMaster', id);
  const screen = master && previewScreenOf(master);
  return lead(screen ? toLibrary(screen, id) : toCardList());
}

/** Without the card or the place the map would be empty. */
function toPlace({ id: placeId, cardId, masterId }: Query, database: Database): Destination {
  const place = database.objectForPrimaryKey<Place>('Place', placeId ?? '');
  const card = findCard({ cardId: cardId ?? place?.cardId, masterId }, database);
  if (!card && (!place || place.deletedAt)) return lead(toCardList());
  return lead({ route: 'PlaceMap', params: { cardId: card, placeId } });
}

/** Object and action as the server and other apps write them. */
const LINKS: Readonly<Record<string, Read>> = {
  'card:to': ({ id, cardId = id, masterId, widget }) => toCard({ cardId, masterId, widgetKey: widget }),
  'card:list': () => lead(toCardList()),
  'widget:to': ({ cardId, masterId, key, wkey }) => toCard({ cardId, masterId, widgetKey: key ?? wkey }),
  'place:to': toPlace,
  'discover:list': () => toTab('Discover'),
  'discover:card': toPreview,
  'card:request': run('card', 'request'),
  'card:add': run('card', 'add'),
  'offer:request': run('offer', 'request'),
  'action:do': ({ id }) => ({ command: { object: 'action', action: 'remote', data: { params: { id } } } }),
  'pay:pay': run('pay', 'preview'),
  'pay:applepay': run('pay', 'preview'),
  'pay:checkout': run('bag', 'open'),
  'pay:setup': () => lead({ route: 'PaymentManagement', params: { masterId: ORVIK_ID } }),
  'order:additems': run('bag', 'additems'),
  'scan:code': () => ({ isScanner: true }),
};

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
