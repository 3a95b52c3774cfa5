/**
 * How each model that travels up is shaped for the wire and tidied after the reply: parts of the
 * entries in `models.ts`.
 */
import { countryOfPhoneNumber } from '@/core/countries/phoneCountry';
import { setResidenceCountry } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { formatMobileNumber } from '@/core/phone/digits';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { getSyncConfig } from '@/core/settings/baseSettings';
import { cacheStorage } from '@/core/storage/stores';
import { objectsIn, type PlainObject, without } from '@/core/util/objects';
import { isRemoteUrl } from '@/core/util/url';
import { getRealmInstance } from '@/data/database/handle';
import { syncCursorKey } from '@/data/database/syncCursors';
import type { BaseModel } from '@/data/records/base/baseModel';
import { type Row, withoutMembers } from '@/data/records/base/rows';
import { serializeForSync, toPlainObject } from '@/data/records/base/stringified';
import { type Card, CardModel } from '@/data/records/cards/card';
import { WidgetDataModel } from '@/data/records/cards/widgetData';
import { AppEventModel } from '@/data/records/device/appEvent';
import { type Person, PersonModel } from '@/data/records/person/person';
import { type PersonContext, PersonContextModel, PersonInsightModel } from '@/data/records/person/personInsights';
import { UserSettingsModel, UserSettingsRemindersStringifyObjects } from '@/data/records/person/userSettings';
import { PlaceModel } from '@/data/records/places/place';
import type { Database } from '@/platform/database/types';
import { initializeInstallationRegions } from '@/settings/installation/context';
import type { SyncReply } from '../engine/transport';
import type { SyncModelConfig } from './modelConfig';

type Strategy = Pick<SyncModelConfig, 'getChanges' | 'prepareSyncData' | 'afterSync'>;

const log = logger('SyncStrategies');

/** Events leave the device with their upload. */
export const createAppEventStrategy = (): Strategy => ({
  getChanges: () =>
    hasPartyServices() ? getPartyServices().appEventRepository.findAllForSync(getSyncConfig().batchLimit) : [],
  prepareSyncData: (events) => events.map((event) => serializeForSync(event, AppEventModel.stringifyObjects)),
  afterSync: (_reply, uploaded) => {
    if (uploaded.length === 0) return;
    const database = getRealmInstance();
    const ids = uploaded.map(({ id }) => id);
    database.write(() => database.delete(database.objects('AppEvent').filtered('id IN $0', ids)));
  },
});

/**
 * How far the phone's time, which replies set, can be behind the server's. What is learnt right
 * after a synchronisation must still count as later than its cursor.
 */
const CLOCK_LAG_MS = 5000;

/** A picture that waits for its upload is a file that only this phone knows. It stays listed until then. */
function withoutLocalPortrait(person: Person): Row {
  const { image, ...row } = toPlainObject(person);
  if (!image?.original || isRemoteUrl(image.original)) return { ...row, image };
  return { ...row, _delta: row._delta.filter((field) => field !== 'image') };
}

/** A person also goes up when only their contexts have changed: those travel inside the person. */
function getPersonChanges(): readonly Row[] {
  const database = getRealmInstance();
  const since = new Date((cacheStorage.getNumber(syncCursorKey('Person')) ?? 0) - CLOCK_LAG_MS);
  const contexts = database.objects<PersonContext>('PersonContext').filtered('modifiedAt > $0', since);
  const ids = contexts.map(({ personId }) => personId);
  return database
    .objects<Person>('Person')
    .filtered('_delta.@count > 0 || id IN $0', ids)
    .map(withoutLocalPortrait)
    .filter(({ id, _delta }) => ids.includes(String(id)) || (Array.isArray(_delta) && _delta.length > 0));
}

/** Lists of contexts that a person's row carries beside `contexts`, by the type that they have. */
const CONTEXT_LISTS = {
  categoryContexts: 'category',
  brandContexts: 'brand',
  merchantContexts: 'merchant',
  generalContexts: 'general',
} as const;
const WITHOUT_CONTENT: ReadonlySet<string> = new Set(['id', 'personId', 'createdAt', 'modifiedAt']);

function contextsOf(person: Row): PlainObject[] {
  const typed = Object.entries(CONTEXT_LISTS).flatMap(([field, contextType]) =>
    objectsIn(person[field])
      .filter((data) => Object.keys(data).some((name) => !WITHOUT_CONTENT.has(name)))
      .map((contextData) => ({ contextType, contextData })),
  );
  return [...typed, ...objectsIn(person.contexts)];
}

/** Replaces all that is stored of the person; nothing new leaves the old. */
function replaceAll(database: Database, model: typeof BaseModel, personId: unknown, rows: readonly Row[]): void {
  // One that its model refuses would come again with every synchronisation, and stop each.
  const valid = rows.filter((row) => model.validate(model.preProcess(row)).isValid);
  if (valid.length < rows.length) log.warn('person.parts.refused', { type: model.className });
  if (valid.length === 0) return;
  database.delete(database.objects(model.className).filtered('personId == $0', personId));
  for (const row of valid) model.create(database, row);
}

function storePersonParts(database: Database, person: Row, modifiedAt: Date): void {
  const personId = person.id;
  const contexts = contextsOf(person).map((entry) => ({
    personId,
    contextType: entry.type ?? entry.contextType ?? 'general',
    contextData: entry.data ?? entry.contextData ?? entry,
    priority: entry.priority ?? 1,
    isActive: entry.isActive ?? true,
    expiresAt: entry.expiresAt,
    // Before the cursor: a context that changed since then counts as the device's own change.
    modifiedAt,
  }));
  const insights = objectsIn(person.insights).map((entry) => ({
    personId,
    insightType: entry.type ?? entry.insightType ?? 'behavioral',
    insightData: entry.data ?? entry.insightData ?? entry,
    confidence: entry.confidence,
    source: entry.source ?? 'backend_sync',
    generatedAt: entry.generatedAt,
  }));
  replaceAll(database, PersonContextModel, personId, contexts);
  replaceAll(database, PersonInsightModel, personId, insights);
}

/** People live where their first phone number is from. */
export async function adoptResidence(): Promise<void> {
  const [phone] = getRealmInstance().objects<Person>('Person')[0]?.phoneList ?? [];
  if (!phone) return;
  const country =
    phone.regionCode || (phone.fullNumber && (await countryOfPhoneNumber(formatMobileNumber(phone.fullNumber))));
  if (country) setResidenceCountry(country);
}

/** The person travels with the contexts that personalisation has learnt. */
export const createPersonAggregationStrategy = (): Strategy => ({
  getChanges: getPersonChanges,
  prepareSyncData: (persons) =>
    persons.map((person) => {
      const row = serializeForSync(person, PersonModel.stringifyObjects);
      const contexts = getRealmInstance().objects('PersonContext').filtered('personId == $0', person.id);
      return {
        ...(person._delta.includes('phoneList') ? row : without(row, 'phoneList')),
        contexts: contexts.map((context) => {
          const { contextType, contextData } = serializeForSync(context, PersonContextModel.stringifyObjects);
          return { contextType, contextData };
        }),
      };
    }),
  afterSync: async ({ objects, syncUntil }: SyncReply) => {
    const database = getRealmInstance();
    const modifiedAt = new Date((syncUntil || Date.now()) - CLOCK_LAG_MS);
    database.write(() => {
      for (const person of objects) storePersonParts(database, person, modifiedAt);
    });
    await adoptResidence();
  },
});

export const createUserSettingsStrategy = (): Strategy => ({
  prepareSyncData: (changes) =>
    changes.map((settings) =>
      serializeForSync(settings, UserSettingsModel.stringifyObjects, {
        reminders: { stringifyObjects: UserSettingsRemindersStringifyObjects },
      }),
    ),
  afterSync: () => initializeInstallationRegions(),
});

/**
 * A picture that is still a file of this phone means nothing anywhere else. So the card goes up
 * without it, and its fields stay listed until the picture itself is uploaded.
 */
function withoutLocalPicture(card: Card): Row {
  const { image, useCustomImage, ...row } = toPlainObject(card);
  if (!image?.front || isRemoteUrl(image.front)) return { ...row, image, useCustomImage };
  const waiting = useCustomImage ? ['image', 'useCustomImage'] : ['image'];
  const _delta = row._delta.filter((field) => !waiting.includes(field));
  return { ...row, ...(!useCustomImage && { useCustomImage }), _delta };
}

const getCardChanges = (): readonly Row[] =>
  getRealmInstance()
    .objects<Card>('Card')
    .filtered('_delta.@count > 0')
    .sorted('modifiedAt', true)
    .map(withoutLocalPicture)
    .filter(({ _delta }) => Array.isArray(_delta) && _delta.length > 0);

export const createCardStrategy = (): Strategy => ({
  getChanges: getCardChanges,
  prepareSyncData: (cards) =>
    cards.map((card) => without(serializeForSync(card, CardModel.stringifyObjects), 'welcomeOffer')),
});

export const createPlaceStrategy = (): Strategy => ({
  prepareSyncData: (places) => places.map((place) => serializeForSync(place, PlaceModel.stringifyObjects)),
});

const documentOf = ({ cardId, key }: Row): string => `${cardId}/${key}`;

/**
 * The server knows a widget's document by card and key, not by id. So of one that was deleted and
 * begun anew only the new one goes up, as a whole: the old one's deletion would delete it there.
 */
export const createWidgetDataStrategy = (): Strategy => ({
  prepareSyncData: (changes) => {
    const [live, deleted] = [false, true].map(
      (isDeleted) => new Set(changes.filter(({ deletedAt }) => Boolean(deletedAt) === isDeleted).map(documentOf)),
    );
    return changes
      .filter((change) => !change.deletedAt || !live?.has(documentOf(change)))
      .map((change) => {
        const row = without(serializeForSync(change, WidgetDataModel.stringifyObjects), 'id');
        const isAnew = !change.deletedAt && deleted?.has(documentOf(change));
        return isAnew ? { ...row, _delta: withoutMembers(change._delta, 'data') } : row;
      });
  },
});
