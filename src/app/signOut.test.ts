import { globalEventEmitter } from '@/core/events/bus';
import { cacheStorage, openStore } from '@/core/storage/stores';
import { until } from '@/core/testing/until';
import { keepUnsent, readUnsent } from '@/data/database/unsent';
import { hasCapturedDirtyRecords, restoreCapturedDirtyRecords } from '@/data/database/upgrade';
import { SecureStorageService } from '@/data/secure/secureStorage';
import { markQueued } from '@/data/store/slices/dnd';
import { selectOffer } from '@/data/store/slices/offerUI';
import { selectPerson } from '@/data/store/slices/personUI';
import { store } from '@/data/store/store';
import type { ObjectSchema } from '@/platform/database/types';
import { localNotifications } from '@/platform/notifications';
import { secureStore } from '@/platform/secureStore';
import { profileDraft } from '@/reception/profile/profileDraft';
import { initDeferredActions } from '@/remote/deferred/handlers';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { call, createRemoteService, setAuthToken, setRemoteService, setSignInStep } from '@/remote/service';
import { getSyncEngine } from '@/remote/sync/models/models';
import { createSettingsService } from '@/settings/service/settingsService';
import { personId } from '../../tools/backend/world/people';
import { connectFloors } from './connections';
import { LogoutService } from './signOut';
import { startTestApp, type TestApp } from './testing/testApp';

// The rest of it draws, which plain Node can't.
jest.mock('./later', () => jest.requireActual('./personalData'));

const mira = personId('mira');
const unsent = { dirtyRecords: { Card: [{ id: 'c1', _delta: ['number'] }] }, personRelated: {} };
const changed = { personId: mira, masterId: 'm', displayName: 'Edited', _delta: ['displayName'] };
let app: TestApp;

async function startSignedIn(options?: Parameters<typeof startTestApp>[0]): Promise<void> {
  app = await startTestApp(options);
  await app.signIn('mira');
  const settings = createSettingsService(globalEventEmitter);
  await settings.initCritical();
  const remote = await createRemoteService(settings);
  await remote.initializeToken();
  setRemoteService(remote);
}

/** Key-value entries by store. */
const PERSONAL = {
  'installation-tokens': 'token_fcm',
  'orvik-redux-storage': 'persist:root',
  'orvik-cache-storage': 'sync-until-PlacesOfLists',
  'orvik-event-storage': 'metrics.old',
  discover: 'topics',
  'orvik-offer-reservations': 'o',
  'passkey-prompts': 'passkey-prompt:a',
  'installation-context': 'regions',
  'orvik-engagement-storage': 'shown',
  'orvik-bag-storage': 'fulfillment',
  'orvik-offer-integration': 'o',
  'user-media-storage-images': 'index',
  'temp-image-cache': 'i',
  'orvik-sso-cookie-storage': 'cookie',
  'orvik-migration-storage': 'affinity_seeded_v1',
  reception: 'reception-state',
};
const EVERYBODYS = {
  'orvik-cache-storage': 'sync-until-CardMaster',
  'orvik-migration-storage': 'v6_auth_token_migrated',
  'orvik-version-storage': 'app.version',
  'passkey-mappings': 'credential',
};
const remaining = (entries: Record<string, string>) =>
  Object.entries(entries).filter(([store, key]) => openStore(store).contains(key));
/** Entries of the secure store, by domain and key. */
const SECRETS = [
  'auth.auth-token',
  'auth.refresh-token',
  'encryption.master-key',
  'encryption.data-key',
  'card.c1.api',
  'card.c1.shop',
];
const KEPT_SECRETS = ['auth.passkey-mappings', `payment.${mira}.methods`, 'cardmaster.m.api'];
const entryOf = (name: string) => `me.orvik.${name}`;

async function storedSecrets(names: readonly string[]): Promise<string[]> {
  const found = await Promise.all(names.map((name) => secureStore.get(entryOf(name))));
  return names.filter((_, index) => found[index]);
}

const SAMPLES: Record<string, unknown> = { date: new Date(0), string: 'c1', int: 1, mixed: 'x' };

/** A record of the type with the fields that it can't do without. */
function sampleOf({ properties }: ObjectSchema): Record<string, unknown> {
  const fields = Object.entries(properties).map(([name, definition]) => [
    name,
    SAMPLES[typeof definition === 'string' ? definition : definition.type],
  ]);
  return Object.fromEntries(fields.filter(([name, value]) => value !== undefined && !String(name).startsWith('_')));
}

async function leaveTraces(): Promise<void> {
  for (const entries of [PERSONAL, EVERYBODYS]) {
    for (const [store, key] of Object.entries(entries)) openStore(store).set(key, '1');
  }
  cacheStorage.set('spot-sessions-v2', '{}');
  profileDraft.keep({ givenName: 'Mira' });
  const mappings = { data: { mine: { accountId: accountOf(mira) }, other: { accountId: 'other' } } };
  for (const name of [...SECRETS, ...KEPT_SECRETS].filter((entry) => entry !== 'auth.auth-token')) {
    const envelope = {
      createdAt: '',
      updatedAt: '',
      domain: '',
      version: 1,
      data: {},
      ...(name.endsWith('mappings') && mappings),
    };
    await secureStore.set(entryOf(name), 'credential', JSON.stringify(envelope));
  }
  app.database.write(() => {
    for (const schema of app.database.schema)
      if (!schema.embedded) app.database.create(schema.name, sampleOf(schema), 'all');
  });
  DeferredOperationsService.add('cards_accept', { id: 'c1' }, { initialDelay: 60_000 });
  restoreCapturedDirtyRecords(unsent);
  await keepUnsent(unsent);
  await localNotifications.setBadge(3);
}

const accountOf = (person: string) =>
  app.backend.records.all('account').find(({ row }) => row.personId === person)?.row.id;

const typesLeft = () =>
  app.database.schema
    .filter(({ name, embedded }) => !embedded && app.database.objects(name).length > 0)
    .map(({ name }) => name)
    .sort();

afterEach(async () => {
  jest.useRealTimers();
  for (const name of [...SECRETS, ...KEPT_SECRETS]) await secureStore.delete(entryOf(name));
});

it('leaves nothing of the person on the phone, and all that is everybody’s', async () => {
  await startSignedIn();
  await leaveTraces();
  const untouched = store.getState();
  for (const choice of [selectOffer('o1'), selectPerson(mira), markQueued('e1')]) store.dispatch(choice);
  // A phone's database keeps deleted records in its log until then.
  const flushed = jest.spyOn(app.database, 'flushed');
  await LogoutService.logout();
  expect(flushed).toHaveBeenCalledTimes(1);
  expect(store.getState()).toEqual(untouched);
  expect(remaining(PERSONAL)).toEqual([]);
  expect([cacheStorage.contains('spot-sessions-v2'), profileDraft.read()]).toEqual([false, undefined]);
  expect(remaining(EVERYBODYS)).toEqual(Object.entries(EVERYBODYS));
  expect([await storedSecrets(SECRETS), await storedSecrets(KEPT_SECRETS)]).toEqual([[], KEPT_SECRETS]);
  expect(typesLeft()).toEqual(['CardMaster', 'Merchant', 'SeedSourceHash', 'Settings', 'Widget']);
  expect([await readUnsent(), hasCapturedDirtyRecords()]).toEqual([null, false]);
  expect(DeferredOperationsService.getPendingCount()).toBe(0);
  expect(await localNotifications.readBadge()).toBe(0);
});

it('takes the passkeys and payment methods of a deleted account, whatever else fails', async () => {
  await startSignedIn();
  await leaveTraces();
  const remove = secureStore.delete;
  jest.spyOn(secureStore, 'delete').mockImplementation(async (server) => {
    if (server === entryOf('card.c1.api')) throw new Error('locked');
    return remove(server);
  });
  await LogoutService.logout({ accountDeleted: true });
  expect(await storedSecrets([...SECRETS, `payment.${mira}.methods`])).toEqual(['card.c1.api']);
  const { data } = await SecureStorageService.getCredentials('auth', 'passkey-mappings');
  expect(data).toEqual({ other: { accountId: 'other' } });
  expect([remaining(PERSONAL), typesLeft().length]).toEqual([[], 5]);
});

it('uploads what the server lacks, but not for an account that is gone', async () => {
  await startSignedIn();
  app.database.write(() => app.database.create('Card', { ...changed, createdAt: new Date() }));
  await LogoutService.flush({ accountDeleted: true });
  expect(app.backend.received()).toEqual([]);
  await LogoutService.flush();
  expect(app.backend.records.live('card', mira).map(({ displayName }) => displayName)).toContain('Edited');
});

it('sends what the person did once a server that had failed has recovered, and knows what it can’t send', async () => {
  await startSignedIn();
  const offer = app.backend.records.live('offer', mira)[0];
  const report = { id: offer?.id, at: Date.now(), key: 'k', before: {} };
  initDeferredActions(
    () => ({ offerService: { deliverReport: () => call('Offer', 'redeem', { ...report }) } }) as never,
  );
  app.database.write(() => app.database.create('Card', { ...changed, createdAt: new Date() }));
  DeferredOperationsService.add('offers_redeem', { id: offer?.id, options: { report } }, { initialDelay: 60_000 });
  await DeferredOperationsService.initialize();
  app.backend.faults.add({ call: 'Sync', fault: { kind: 'status', status: 500 } });
  app.backend.faults.add({ call: 'Offer', fault: { kind: 'status', status: 500 } });
  for (let time = 0; time < 6; time += 1) {
    await getSyncEngine().sync('Card', { force: true });
    await DeferredOperationsService.forceProcess();
  }
  expect(await LogoutService.sendUnsent()).toBe(2);
  app.backend.faults.clear();
  expect(await LogoutService.sendUnsent()).toBe(0);
  expect(app.backend.records.live('card', mira).map(({ displayName }) => displayName)).toContain('Edited');
  expect(app.backend.received('Offer.redeem').at(-1)?.fields).toMatchObject({ at: report.at });
});

/** The server takes what is sent and never answers. */
function keepSilent() {
  jest.useFakeTimers();
  return jest.spyOn(getSyncEngine(), 'sync').mockReturnValue(new Promise(() => undefined));
}

async function secondsOf(work: Promise<unknown>): Promise<number> {
  let seconds = 0;
  let isOver = false;
  void work.then(() => {
    isOver = true;
  });
  for (await jest.advanceTimersByTimeAsync(0); !isOver; seconds += 1) await jest.advanceTimersByTimeAsync(1000);
  return seconds;
}

it.each([
  { unsent: 'an edit', type: 'Card', values: changed, seconds: 10 },
  {
    unsent: 'an event',
    type: 'AppEvent',
    values: { object: 'app', action: 'opened', occurredAt: new Date() },
    seconds: 3,
  },
  { unsent: 'nothing', seconds: 3 },
])('leaves a silent server alone after $seconds s with $unsent unsent', async ({ type, values, seconds }) => {
  await startSignedIn({ handlers: { 'Accounts.logout': () => new Promise(() => undefined) } });
  if (type) app.database.write(() => app.database.create(type, { ...values, createdAt: new Date() }));
  const sync = keepSilent();
  const signOut = async () => {
    await LogoutService.flush();
    await LogoutService.endSession();
    // The change of mode asks once more.
    await LogoutService.flush();
    await LogoutService.logout();
  };
  expect(await secondsOf(signOut())).toBe(seconds);
  expect(sync).toHaveBeenCalledTimes(type ? 6 : 0);
});

it('waits for a slow network as long as edits arrive', async () => {
  await startSignedIn();
  const edit = () => app.database.create<{ id: string }>('Card', { ...changed, createdAt: new Date() }).id;
  const [arriving] = app.database.write(() => [edit(), edit()]);
  keepSilent();
  setTimeout(() => {
    app.database.write(() => app.database.delete(app.database.objects('Card').filtered('id == $0', arriving)));
  }, 9000);
  expect(await secondsOf(LogoutService.flush())).toBe(20);
  await LogoutService.logout();
});

it('empties the phone for somebody else who signs in, but for the cards that came with that', async () => {
  await startSignedIn();
  connectFloors();
  const kenji = personId('kenji');
  app.database.write(() => {
    for (const holder of [mira, kenji]) {
      app.database.create('Card', { ...changed, personId: holder, createdAt: new Date() });
    }
  });
  await setAuthToken(app.backend.signIn(kenji));
  setSignInStep(null);
  expect(app.database.objects<{ personId: string }>('Card').map((card) => card.personId)).toEqual([kenji]);
});

it('lets no synchronisation that is still under way bring the person back', async () => {
  let answer = (): void => undefined;
  const held = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const rows = [{ id: 'c1', _model: 'card', personId: mira, masterId: 'm' }];
  await startSignedIn({ handlers: { 'Sync.sync.card': () => held.then(() => ({ objects: rows, syncUntil: 5 })) } });
  const syncing = getSyncEngine().sync('Card');
  await until(() => app.backend.received('Sync.sync.card').length);
  await LogoutService.logout();
  answer();
  expect((await syncing).success).toBe(false);
  expect([app.database.objects('Card').length, cacheStorage.contains('sync-until-Card')]).toEqual([0, false]);
  expect(getSyncEngine().disposed).toBe(false);
});
