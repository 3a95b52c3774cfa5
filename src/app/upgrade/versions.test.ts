import { type EventBus, OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { openStore } from '@/core/storage/stores';
import { openKeyValueStore } from '@/platform/keyValue';
import { standIns } from '@/platform/standIns';
import { executePostAuthUpgrade } from './postAuthUpgrade';
import {
  classifyLaunch,
  detectLegacyUpgradeArtifacts,
  getImmediateLaunchClassification,
  getUpgradingLabel,
  getVersionTracker,
  resetVersionTracker,
  VersionTracker,
} from './versions';

const signedIn = { isAuthenticated: true, onboarded: true, personId: 'p' };
let heard: Array<[event: string, data: unknown]>;
let tracker: VersionTracker;

beforeEach(() => {
  heard = [];
  const bus = new OrvikEventEmitter();
  for (const event of [Events.APP_FIRST_LAUNCH, Events.APP_UPGRADED, Events.UPGRADER_SCHEMA_MIGRATED]) {
    bus.on(event, (data) => heard.push([event, data]));
  }
  tracker = new VersionTracker(bus);
  standIns.setDevice({ appVersion: '2.0.9' });
});
afterEach(() => {
  tracker.clearVersionData();
  standIns.reset();
});

it.each([
  { previous: undefined, event: [Events.APP_FIRST_LAUNCH, { version: '2.0.9' }] },
  { previous: '2.0.9', event: undefined },
  { previous: '2.1.0', event: [Events.APP_UPGRADED, { from: '2.1.0', to: '2.0.9' }] },
])('announces what a start after version $previous is, once', async ({ previous, event }) => {
  if (previous) openStore('orvik-version-storage').set('app.version', previous);
  await tracker.checkVersion();
  expect(heard).toEqual(event ? [[event[0], expect.objectContaining(event[1])]] : []);
  expect(tracker.getFirstLaunchDate() === null).toBe(previous !== undefined);
  heard = [];
  expect(await tracker.checkVersion()).toMatchObject({ isFirstLaunch: false, isUpgrade: false });
  expect(heard).toEqual([]);
});

it('is one for the process, made for whoever brings a bus', () => {
  resetVersionTracker();
  expect(() => getVersionTracker()).toThrow('eventEmitter required');
  const own = getVersionTracker(new OrvikEventEmitter());
  expect([getVersionTracker(), getVersionTracker(new OrvikEventEmitter())]).toEqual([own, own]);
  resetVersionTracker();
});

describe('the upgrade after the sign-in', () => {
  const bus = new OrvikEventEmitter();
  const run = (isUpgrade: boolean, eventEmitter: EventBus = bus) => {
    const versionInfo = { ...tracker.getVersionInfo(), previousVersion: '2.0.8', isFirstLaunch: false, isUpgrade };
    return executePostAuthUpgrade({ versionInfo, personId: 'p', eventEmitter });
  };

  it('runs after an update only, and tells of it', async () => {
    const told: unknown[] = [];
    for (const event of [Events.UPGRADER_POSTAUTH_STARTED, Events.UPGRADER_POSTAUTH_COMPLETED]) {
      bus.on(event, (data: unknown) => told.push(data));
    }
    expect(await run(false)).toMatchObject({ success: true, operations: ['version_check'] });
    expect(told).toEqual([]);
    expect(await run(true)).toMatchObject({ success: true, operations: ['no_op'] });
    const change = { from: '2.0.8', to: '2.0.9', personId: 'p' };
    expect(told).toMatchObject([change, { ...change, operations: ['no_op'] }]);
  });

  it('never fails', async () => {
    const emit = () => {
      throw new Error('deaf');
    };
    expect(await run(true, Object.assign(new OrvikEventEmitter(), { emit }))).toMatchObject({
      success: false,
      operations: [],
      errors: ['deaf'],
    });
  });
});

it('announces a new schema of the database, but not the first one it sees', () => {
  for (const version of [4, 4, 5]) tracker.trackSchemaVersion(version);
  expect(heard).toEqual([[Events.UPGRADER_SCHEMA_MIGRATED, expect.objectContaining({ from: 4, to: 5 })]]);
});

it('takes a complete sign-in at the first launch for a new installation of a known person', async () => {
  const first = tracker.getVersionInfo();
  expect(getImmediateLaunchClassification(first)).toBeNull();
  expect(await detectLegacyUpgradeArtifacts(first)).toBe(false);
  const isReinstall = (...given: Parameters<typeof classifyLaunch>) =>
    classifyLaunch(...given).isReinstallReturningUser;
  expect(isReinstall(first, signedIn, false)).toBe(true);
  expect(isReinstall(first, { ...signedIn, onboarded: false }, false)).toBe(false);

  openKeyValueStore('legacy-storage').set('account.token', 'string:old');
  const isSuccessor = await detectLegacyUpgradeArtifacts(first);
  openKeyValueStore('legacy-storage').clearAll();
  expect([isSuccessor, isReinstall(first, signedIn, isSuccessor)]).toEqual([true, false]);
  expect(isReinstall({ ...first, isFirstLaunch: false }, signedIn, false)).toBe(false);
});

it.each([
  { tag: 'zh-Hant-TW', label: '升級中…' },
  { tag: 'zh-HK', label: '升級中…' },
  { tag: 'zh-CN', label: '升级中…' },
  { tag: 'ms-MY', label: 'Sedang dinaik taraf…' },
  { tag: 'pt-BR', label: 'Upgrading…' },
])('says "$label" in $tag', ({ tag, label }) => {
  standIns.setLocale({ languageTags: [tag] });
  expect(getUpgradingLabel()).toBe(label);
});
